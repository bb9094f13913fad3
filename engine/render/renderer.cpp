#include "engine/renderer.h"

#include <algorithm>

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/canvas.h"
#include "engine/core/place.h"
#include "engine/render/models/mesh.h"
#include "engine/render/painter.h"

namespace engine {
REGISTER(MeshRenderer)
REGISTER(SpriteRenderer)
REGISTER(LineRenderer)

// ---- all

void Renderer::Awake() { Painter::renderers.push_back(this); }
void Renderer::OnDestroy() { std::erase(Painter::renderers, this); }

Material& Renderer::OwnMaterial(int index) {
  const auto i = size_t(index);
  const Material* now = MaterialAt(i);
  if (!now) Fail(Object()->name + " has no material " + std::to_string(index));
  if (copied_.size() <= i) copied_.resize(i + 1);
  Copied& copied = copied_[i];
  if (!copied.material || now != &*copied.material)
    copied = {i < materials.size() ? materials[i] : nullptr, now->Copy()};
  return *copied.material;
}
const Material* Renderer::MaterialAt(size_t index) const {
  const Ref<Material> shared = index < materials.size() ? materials[index] : nullptr;
  if (index < copied_.size() && copied_[index].material && copied_[index].from == shared)
    return &*copied_[index].material;
  return shared ? shared.Get() : index ? nullptr : Usual();
}

const Material* Renderer::Usual() const {
  static auto& usual = *new Own<Material>(Material::Make("Sprite"));
  return &*usual;
}

static Bounds ToWorld(const Bounds& b, const mat4& m) {
  const vec3 size = glm::abs(vec3(m[0])) * b.size.x + glm::abs(vec3(m[1])) * b.size.y + glm::abs(vec3(m[2])) * b.size.z;
  return {vec3(m * vec4(b.center, 1)), size};
}

Bounds Renderer::WorldBounds() const { return {Object()->Position(), vec3(0)}; }
Geometry Renderer::Build(size_t) { return {}; }

// ---- meshes

Bounds MeshRenderer::WorldBounds() const {
  if (!mesh) return Renderer::WorldBounds();
  if (bones.empty()) return ToWorld(mesh->bounds, Core::ObjectOf(*this).ToWorld());
  MeshOnGpu& measured = MeshOnGpu::Measured(*mesh);
  const uint64_t drawing = Drawing::placesOfBones;
  if (drawing && measured.last.in == drawing && measured.last.of == this) return measured.last.bounds;
  const auto& hanging = measured.hanging;
  Extent<vec3> extent;
  const CachedPlaces cached(drawing);
  for (size_t i = 0; i < std::min(hanging.size(), bones.size()); ++i) {
    const GameObject* bone = bones[i].Get();
    if (!bone || hanging[i].IsEmpty()) continue;
    const Bounds b = ToWorld(ToBounds(hanging[i]), bone->ToWorld());
    extent.Add(b.center - b.size * 0.5f);
    extent.Add(b.center + b.size * 0.5f);
  }
  measured.last = {this, drawing, extent.IsEmpty() ? Renderer::WorldBounds() : ToBounds(extent)};
  return measured.last.bounds;
}

size_t MeshRenderer::CountParts() const { return mesh ? mesh->triangles.size() : 0; }
Geometry MeshRenderer::Build(size_t part) {
  if (!mesh) return {};
  const MeshOnGpu& onGpu = MeshOnGpu::Of(*mesh);
  Geometry geometry = onGpu.Part(part);
  const mat4& toWorld = Core::ObjectOf(*this).ToWorld();
  geometry.Place(toWorld);
  if (bones.empty() || !onGpu.isSkinned) return geometry;

  if (bonesIn_ != Drawing::Frame()) {  // uploads the bones once for all cameras
    vec4* row;
    std::tie(row, bonesAt_) = Drawing::AddBones(onGpu.bindRows.size());
    bonesIn_ = Drawing::Frame();
    const CachedPlaces cached(Drawing::placesOfBones);
    for (size_t i = 0; i < onGpu.bindRows.size(); ++i) {
      const GameObject* bone = i < bones.size() ? bones[i].Get() : nullptr;
      const mat4& m = bone ? bone->ToWorld() : toWorld;
      static constexpr std::array<vec4, 3> none{vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), vec4(0, 0, 1, 0)};
      const auto& pose = bone ? onGpu.bindRows[i] : none;
      for (int k = 0; k < 3; ++k) {
        *row = m[0][k] * pose[0] + m[1][k] * pose[1] + m[2][k] * pose[2];
        row++->w += m[3][k];
      }
    }
  }
  geometry.bones = bonesAt_;
  return geometry;
}

// ---- sprites

Bounds SpriteRenderer::WorldBounds() const {
  if (!sprite) return Renderer::WorldBounds();
  const vec2 size = sprite->pixels.size / sprite->scale;
  return ToWorld({vec3(size * (0.5f - sprite->pivot), 0), vec3(size, 0)}, Core::ObjectOf(*this).ToWorld());
}
Geometry SpriteRenderer::Build(size_t) {
  if (!sprite) return {};
  const vec2 size = sprite->pixels.size / sprite->scale, low = -size * sprite->pivot, high = low + size;
  const Texture* texture = sprite->texture.Get();
  const vec2 whole = texture ? vec2(texture->Width(), texture->Height()) : vec2(1);
  const vec2 from = sprite->pixels.min / whole, to = sprite->pixels.Max() / whole;
  Geometry geometry = Drawing::StreamQuad({vec3(low, 0), {low.x, high.y, 0}, vec3(high, 0), {high.x, low.y, 0}}, from,
                                          to, Shape::Pack(color));
  geometry.Place(Core::ObjectOf(*this).ToWorld());
  geometry.picture = texture;
  return geometry;
}

// ---- lines

Bounds LineRenderer::WorldBounds() const {
  if (points.empty()) return Renderer::WorldBounds();
  Extent<vec3> extent;
  for (const vec3& p : points) extent.Add(p);
  Bounds bounds = ToBounds(extent);
  bounds.size += width;
  return bounds;
}

// A strip that faces the camera.
Geometry LineRenderer::Build(size_t) {
  if (points.size() < 2) return {};
  static std::vector<Drawing::Corner> band;
  band.clear();
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1], points[i]);
  float before = 0;
  Drawing::Corner last[2];
  for (size_t i = 0; i < points.size(); ++i) {
    const vec3 along = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
    const vec3 side = Normal(glm::cross(along, Drawing::ToCamera(points[i]))) * (width * 0.5f);
    if (i) before += glm::distance(points[i - 1], points[i]);
    const float share = length > 0 ? before / length : 0;
    const uint32_t color = Shape::Pack(Lerp(from, to, share));
    const Drawing::Corner next[] = {{points[i] - side, {share, 0}, color}, {points[i] + side, {share, 1}, color}};
    if (i) band.insert(band.end(), {last[0], last[1], next[0], next[0], last[1], next[1]});
    std::copy(next, next + 2, last);
  }
  return Drawing::Stream(band);
}
}  // namespace engine
