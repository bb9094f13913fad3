#include "game/live/notes/picture/pen.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace Live {
void Pen::Use(const Ref<Sprite>& sprite) {
  if (shape_.runs.empty() || shape_.runs.back().texture != sprite->texture) shape_.Use(sprite->texture);
}

void Pen::Draw(const Ref<Sprite>& sprite, vec2 place, float scale, const Color& color, float degrees) {
  Use(sprite);
  const vec2 whole(sprite->texture->Width(), sprite->texture->Height());
  const vec2 half = sprite->pixels.size / sprite->scale * scale * 0.5f;
  const float angle = glm::radians(degrees);
  const vec2 right = vec2(std::cos(angle), std::sin(angle)) * half.x,
             up = vec2(-std::sin(angle), std::cos(angle)) * half.y;
  const vec2 low = sprite->pixels.min / whole, high = sprite->pixels.Max() / whole;
  const uint32_t a = shape_.AddCorner(place - right - up, low, color);
  shape_.AddCorner(place - right + up, {low.x, high.y}, color);
  shape_.AddCorner(place + right + up, high, color);
  shape_.AddCorner(place + right - up, {high.x, low.y}, color);
  shape_.AddTriangle(a, a + 1, a + 2);
  shape_.AddTriangle(a, a + 2, a + 3);
}

Pen::Section Pen::Use(const Line& line) {
  Use(line.sprite);
  const Sprite& sprite = *line.sprite;
  const vec2 whole(sprite.texture->Width(), sprite.texture->Height()), middle = sprite.pixels.Center();
  return {(middle + line.from * sprite.scale) / whole, (middle + line.to * sprite.scale) / whole,
          glm::distance(line.from, line.to) * line.scale / 2};
}

void Pen::AddPair(vec2 a, vec2 b, const Section& section, const Color& color, bool isFirst) {
  const uint32_t i = shape_.AddCorner(a, section.from, color);
  shape_.AddCorner(b, section.to, color);
  if (isFirst) return;
  shape_.AddTriangle(i - 2, i - 1, i + 1);
  shape_.AddTriangle(i - 2, i + 1, i);
}

void Pen::Ring(const Line& line, vec2 middle, float radius, const Color& color, float share) {
  constexpr int kWhole = 64;
  const Section section = Use(line);
  const int pieces = std::max(1, Ceil(share * kWhole));
  for (int i = 0; i <= pieces; ++i) {
    const float angle = std::min(float(i) / kWhole, share) * 6.2831853f;
    const vec2 way(std::sin(angle), std::cos(angle));
    AddPair(middle + way * std::max(radius - section.half, 0.0f), middle + way * (radius + section.half), section,
            color, i == 0);
  }
}

vec2 Pen::PlaceOn(std::span<const vec2> path, float at) {
  const size_t i = size_t(Clamp(at, 0, float(path.size() - 1)));
  return i + 1 < path.size() ? Lerp(path[i], path[i + 1], at - float(i)) : path[i];
}

void Pen::Ribbon(const Line& line, std::span<const vec2> path, const Color& color, float begin, float end) {
  const Section section = Use(line);
  bool isFirst = true;
  for (float at = begin; at <= end; at = at < end ? std::min(std::floor(at) + 1, end) : end + 1) {
    const vec2 along = PlaceOn(path, std::floor(at) + 1) - PlaceOn(path, std::ceil(at) - 1);
    const float length = glm::length(along);
    if (length < 1e-3f) continue;
    const vec2 left = vec2(-along.y, along.x) / length * section.half, place = PlaceOn(path, at);
    AddPair(place + left, place - left, section, color, isFirst);
    isFirst = false;
  }
}

void Pen::Dash(const Ref<Sprite>& disc, vec2 from, vec2 to, float width, const Color& color) {
  Use(disc);
  const vec2 whole(disc->texture->Width(), disc->texture->Height());
  const vec2 low = disc->pixels.min / whole, high = disc->pixels.Max() / whole, middle = (low + high) * 0.5f;
  const float length = glm::distance(from, to);
  const vec2 along = length > 0 ? (to - from) / length * (width / 2) : vec2(width / 2, 0), aside(-along.y, along.x);
  const vec2 places[] = {from - along, from, to, to + along};
  const float across[] = {low.x, middle.x, middle.x, high.x};
  for (int i = 0; i < 4; ++i)
    AddPair(places[i] + aside, places[i] - aside, {{across[i], high.y}, {across[i], low.y}, 0}, color, i == 0);
}
}  // namespace Live
