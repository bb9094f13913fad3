#include <algorithm>

#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include "engine/canvas.h"
#include "engine/core/core.h"
#include "engine/core/extent.h"
#include "engine/frame.h"
#include "engine/render/painter.h"
#include "engine/rotation.h"

namespace engine {
REGISTER(Particles)

static std::vector<Particles*> emitters;

void Particles::Awake() {
  Renderer::Awake();
  emitters.push_back(this);
  if (emission.plays) Play();
}
void Particles::OnDestroy() {
  std::erase(emitters, this);
  Renderer::OnDestroy();
}
void Particles::Play() {
  isPlaying_ = true;
  round_ = owed_ = 0;
  all_.reserve(size_t(std::max(0, emission.most)));
}
void Particles::Stop(bool clear) {
  isPlaying_ = false;
  if (clear) all_.clear();
}

void Particles::Emit() {
  const Emission& e = emission;
  if (int(all_.size()) >= e.most) return;
  const auto any = [](vec2 range) { return RandomFloat(range.x, range.y); };
  const mat4& toWorld = Core::ObjectOf(*this).ToWorld();
  const vec3 from(any({-0.5f, 0.5f}), any({-0.5f, 0.5f}), any({-0.5f, 0.5f}));
  const float aside = glm::radians(e.spread) * std::sqrt(any({0, 1})), around = any({0, 6.2831853f});
  const vec3 way(std::sin(aside) * std::cos(around), std::sin(aside) * std::sin(around), std::cos(aside));
  all_.push_back({.place = toWorld * vec4(from * e.area, 1),
                  .speed = vec3(toWorld * vec4(way, 0)) * any(e.speed),
                  .age = 0,
                  .life = std::max(0.001f, any(e.life)),
                  .size = any(e.size) * glm::length(vec3(toWorld[1])),
                  .angle = any(e.angle),
                  .turn = any(e.turn),
                  .cell = float(RandomInt(0, e.columns * e.rows))});
}

void Particles::Step() {
  const float time = Now.delta, kept = std::max(0.0f, 1 - emission.drag * time);
  for (Particle& p : all_) {
    p.age += time;
    p.speed = (p.speed + emission.pull * time) * kept;
    p.place += p.speed * time;
    p.angle += p.turn * time;
  }
  std::erase_if(all_, [](const Particle& p) { return p.age >= p.life; });
  if (!isPlaying_) return;

  if (round_ == 0) owed_ += float(emission.burst) * rate;
  round_ += time;
  owed_ += emission.perSecond * rate * time;
  for (; owed_ >= 1; --owed_) Emit();
  if (round_ < emission.seconds) return;
  round_ = 0;
  isPlaying_ = emission.loops;
}

// Particles stand still while their emitter is disabled, as in a pause.
void StepParticles() {
  for (Particles* emitter : emitters)
    if (emitter->IsEnabled() && Core::IsShown(*emitter)) emitter->Step();
}

// ---- as they are seen

Bounds Particles::WorldBounds() const {
  if (all_.empty()) return Renderer::WorldBounds();
  Extent<vec3> extent;
  float size = 0, growth = 1;
  for (const Particle& p : all_) {
    extent.Add(p.place);
    size = std::max(size, p.size);
  }
  for (const float times : emission.sizes) growth = std::max(growth, times);
  Bounds bounds = ToBounds(extent);
  bounds.size += size * growth * 1.5f;
  return bounds;
}

template <class T> static T OverLife(const std::vector<T>& list, float share, const T& usual) {
  if (list.empty()) return usual;
  const float at = share * float(list.size() - 1);
  const auto i = std::min(size_t(at), list.size() - 1);
  return Lerp(list[i], list[std::min(i + 1, list.size() - 1)], at - float(i));
}

Geometry Particles::Build(size_t) {
  static std::vector<Drawing::Corner> corners;
  corners.clear();
  const Emission& e = emission;
  const mat4& view = Drawing::Current().view;
  const vec3 right(view[0][0], view[1][0], view[2][0]), up(view[0][1], view[1][1], view[2][1]);
  const int columns = std::max(1, e.columns), rows = std::max(1, e.rows);
  const vec2 cellSize = 1.0f / vec2(columns, rows);
  for (const Particle& p : all_) {
    const float share = p.age / p.life, angle = glm::radians(p.angle);
    const float size = p.size * OverLife(e.sizes, share, 1.0f) * 0.5f;
    const float width = e.tumble != 0 ? std::cos((p.age + p.life) * e.tumble * 6.2831853f) : 1;
    const vec3 x = (right * std::cos(angle) + up * std::sin(angle)) * size * width;
    const vec3 y = (up * std::cos(angle) - right * std::sin(angle)) * size;
    const int cell = e.isFilm ? int(share * float(columns * rows)) : int(p.cell);
    const vec2 from = vec2(cell % columns, rows - 1 - cell / columns) * cellSize, to = from + cellSize;
    const uint32_t color = Shape::Pack(OverLife(e.colors, share, kWhite));
    const Drawing::Corner quad[] = {{p.place - x - y, from, color},
                                    {p.place - x + y, {from.x, to.y}, color},
                                    {p.place + x + y, to, color},
                                    {p.place + x - y, {to.x, from.y}, color}};
    for (const int i : {0, 1, 2, 0, 2, 3}) corners.push_back(quad[i]);
  }
  return corners.empty() ? Geometry() : Drawing::Stream(corners);
}
}  // namespace engine
