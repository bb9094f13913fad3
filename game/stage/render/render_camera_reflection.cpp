#include "game/stage/render/render_camera_reflection.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(RenderCameraReflection)

void RenderCameraReflection::Awake() {
  instance_ = this;
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
  camera_->layers.bits &= ~(1u << LayerOf("3D_away"));  // dancers whom the camera of the stage leaves out
  // Other cameras see the floor from elsewhere, where this picture would be wrong.
  Camera::AnyCulling.Add(this, [this](Camera& camera) {
    Material::Globals().Set("_gReflection", camera_->IsEnabled() && seenFrom_ == &camera ? 1.0f : 0.0f);
  });
}
void RenderCameraReflection::OnDestroy() { Material::Globals().Set("_gReflection", 0.0f); }

void RenderCameraReflection::SetPlane(const vec3& inNormal, const vec3& inPoint) {
  if (!instance_) return;
  instance_->normal_ = Normal(inNormal);
  instance_->point_ = inPoint;
}
void RenderCameraReflection::SetFlag(bool isWanted) {
  if (instance_) instance_->isWanted_ = isWanted;
}
bool RenderCameraReflection::Flag() { return instance_ && instance_->isWanted_ && instance_->camera_->IsEnabled(); }

// The near plane of the projection becomes the mirror, so that nothing behind it is drawn.
static mat4 CutAt(mat4 projection, const vec4& plane) {
  const auto sign = [](float x) { return x < 0 ? -1.0f : 1.0f; };
  const vec4 corner = glm::inverse(projection) * vec4(sign(plane.x), sign(plane.y), 1, 1);
  const vec4 third = plane * (2 / glm::dot(plane, corner));
  for (const int i : {0, 1, 2, 3}) projection[i][2] = third[i] - projection[i][3];
  return projection;
}

void RenderCameraReflection::LateUpdate() {
  const bool draws = isWanted_ && seenFrom_ && seenFrom_->IsEnabled();
  camera_->SetEnabled(draws);
  if (!draws) return;

  const auto size = RenderUtil::GetRenderSize();
  constexpr int reduction = 4, samples = 4;
  if (const int width = size.width / reduction, height = size.height / reduction;
      !picture_ || picture_->Width() != width || picture_->Height() != height) {
    picture_ = Texture::Target(width, height, Pixels::Rgba8, 16, samples);
    camera_->target = picture_;
    Material::Globals().Set("_gReflectionTexture", picture_);
  }
  const auto mirrored = [this](const vec3& way) { return way - normal_ * (2 * glm::dot(way, normal_)); };
  const GameObject& from = *seenFrom_->Object();
  RenderUtil::CopyCamera(*camera_, *seenFrom_);
  Object()->SetPosition(point_ + mirrored(from.Position() - point_));
  Object()->SetRotation(LookAlong(mirrored(from.VectorToWorld({0, 0, 1})), mirrored(from.VectorToWorld({0, 1, 0}))));

  camera_->projection.reset();
  const mat4 view = camera_->View();
  const vec3 normal(view * vec4(normal_, 0)), point(view * vec4(point_, 1));
  camera_->projection = CutAt(camera_->Projection(), vec4(normal, -glm::dot(point, normal)));
}
}  // namespace Live
