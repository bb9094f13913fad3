#include "game/stage/render/render_camera_reflection.h"

#include <glm/common.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(RenderCameraReflection)

// Enlarges the part of a picture in which the floor lies to the whole picture.
static mat4 PartWith(const Bounds& floor, const mat4& toPicture) {
  vec2 low(1), high(-1);
  for (const vec2 side : {vec2(-0.5f), vec2(-0.5f, 0.5f), vec2(0.5f, -0.5f), vec2(0.5f)}) {
    const vec4 corner = toPicture * vec4(floor.center + floor.size * vec3(side.x, 0, side.y), 1);
    if (corner.w < 0.01f) return mat4(1);  // the camera stands above the floor
    low = glm::min(low, vec2(corner) / corner.w);
    high = glm::max(high, vec2(corner) / corner.w);
  }
  constexpr float soft = 0.02f;  // the floor shows its reflection a little blurred
  low = glm::max(low - soft, vec2(-1));
  high = glm::min(high + soft, vec2(1));
  const vec2 scale = 2.0f / glm::max(high - low, vec2(soft));
  return glm::translate(glm::scale(mat4(1), vec3(scale, 1)), vec3(-(low + high) * 0.5f, 0));
}

void RenderCameraReflection::Awake() {
  instance_ = this;
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
  camera_->layers.bits &= ~(1u << LayerOf("3D_away"));  // dancers whom the camera of the stage leaves out
  // Objects are chosen with a narrower lens, which only sees the part of the picture with the floor.
  camera_->Culling.Add(this,
                       [this](Camera&) { camera_->projection = PartWith(floor_, lens_ * camera_->View()) * lens_; });
  camera_->Drawing.Add(this, [this](Camera&) { camera_->projection = lens_; });
}
bool RenderCameraReflection::IsFor(const Camera& camera) {
  return instance_ && instance_->camera_->IsEnabled() && instance_->seenFrom_ == &camera;
}

void RenderCameraReflection::SetPlane(const vec3& inNormal, const vec3& inPoint, const Bounds& floor) {
  if (!instance_) return;
  instance_->floor_ = floor;
  instance_->normal_ = Normal(inNormal);
  instance_->point_ = inPoint;
}
void RenderCameraReflection::SetFlag(bool isWanted) {
  if (instance_) instance_->isWanted_ = isWanted;
}
bool RenderCameraReflection::Flag() { return instance_ && instance_->isWanted_ && instance_->isMirror_; }

// The near plane of the projection becomes the mirror, so that nothing behind it is drawn.
static mat4 CutAt(mat4 projection, const vec4& plane) {
  const auto sign = [](float x) { return x < 0 ? -1.0f : 1.0f; };
  const vec4 corner = glm::inverse(projection) * vec4(sign(plane.x), sign(plane.y), 1, 1);
  const vec4 third = plane * (2 / glm::dot(plane, corner));
  for (const int i : {0, 1, 2, 3}) projection[i][2] = third[i] - projection[i][3];
  return projection;
}

void RenderCameraReflection::LateUpdate() {
  isMirror_ = isWanted_ && seenFrom_ && seenFrom_->IsEnabled();
  camera_->SetEnabled(isMirror_ && seenFrom_->Sees(floor_));
  if (!camera_->IsEnabled()) return;

  const auto size = RenderUtil::GetRenderSize();
  constexpr int reduction = 4, samples = 4;
  if (const int width = size.width / reduction, height = size.height / reduction;
      !RenderUtil::HasSize(picture_, width, height)) {
    picture_ = Texture::Target(width, height, Pixels::Rgba8, 16, samples);
    camera_->target = picture_;
    Material::Globals().Set("_gReflectionTexture", picture_);
  }
  const auto mirrored = [this](const vec3& way) { return way - normal_ * (2 * glm::dot(way, normal_)); };
  const GameObject& from = *seenFrom_->Object();
  const quat turn = from.Rotation();  // the camera's parent may be scaled
  RenderUtil::CopyCamera(*camera_, *seenFrom_);
  Object()->SetPosition(point_ + mirrored(from.Position() - point_));
  Object()->SetRotation(LookAlong(mirrored(turn * vec3(0, 0, 1)), mirrored(turn * vec3(0, 1, 0))));

  camera_->projection.reset();
  const mat4 view = camera_->View();
  const vec3 normal(view * vec4(normal_, 0)), point(view * vec4(point_, 1));
  lens_ = CutAt(camera_->Projection(), vec4(normal, -glm::dot(point, normal)));
}
}  // namespace Live
