#include "game/stage/render/render_camera_fix3d.h"

#include <glm/mat4x4.hpp>

#include "game/stage/render/render_parameters.h"

namespace Live {
REGISTER(RenderCameraFix3D)

static constexpr int kReduction = 4;  // blurred pictures have a quarter of the size
// Antialiasing by quality. Without samples the camera draws to the screen.
static constexpr int kSamples[] = {0, 0, 2, 4};
enum BlurPass { Gather, Across, Up, Shrink };

void RenderCameraFix3D::Awake() {
  camera_ = Object()->Get<Camera>();
  camera_->Drawn.Add(this, &RenderCameraFix3D::Finish);
  blur_ = Material::Make("Glow");
  mergeFar_ = Material::Make("far-blur");
  finish_ = Material::Make("Finish");
  Update();
}

void RenderCameraFix3D::Update() {
  const vec2 size = ScreenSize();
  const bool fits = picture_ && size == vec2(picture_->Width(), picture_->Height());
  if (quality_ == Quality() && (fits || !kSamples[quality_])) return;
  quality_ = Quality();
  for (Own<Texture>* texture : {&picture_, &light_, &blurred_, &far_, &farBlurred_}) *texture = {};
  camera_->target = nullptr;
  if (!kSamples[quality_]) return;
  const int width = int(size.x), height = int(size.y);
  picture_ = Texture::Target(width, height, Pixels::Rgba8, 24, kSamples[quality_]);
  for (Own<Texture>* texture : {&light_, &blurred_, &far_, &farBlurred_})
    *texture = Texture::Target(width / kReduction, height / kReduction, Pixels::Rgba8, 0);
  camera_->target = picture_;
  finish_->Set("_Light", light_);
}

void RenderCameraFix3D::Blur(Ref<Texture> picture, Ref<Texture> other, std::initializer_list<float> reaches) {
  for (const float reach : reaches) {
    blur_->Set("_Reach", reach);
    DrawFullScreen(picture, other, blur_, Across);
    DrawFullScreen(other, picture, blur_, Up);
  }
}

// The blurred picture covers what lies behind a plane across the view. A second plane farther away softens the change.
void RenderCameraFix3D::BlurFar() {
  if (!RenderSceneParameter::IsEnabledDofFar()) return;
  const RenderSceneParameter& scene = *RenderSceneParameter::Instance();
  DrawFullScreen(picture_, far_, blur_, Shrink);
  Blur(far_, farBlurred_, {1.0f});
  if (scene.dofFarKind == DofFarKind::High) Blur(far_, farBlurred_, {2.0f});
  for (const float distance : {1.0f, 1.35f, 1.8f}) {
    const vec4 plane = camera_->Projection() * vec4(0, 0, -scene.dofFarEnd * distance, 1);
    mergeFar_->Set("_ProjPosZ", plane.z / plane.w);
    DrawFullScreen(far_, picture_, mergeFar_);
  }
}

void RenderCameraFix3D::Finish() {
  if (!picture_) return;
  BlurFar();
  const auto scene = RenderSceneParameter::Instance();
  finish_->Set("_Strength", strength_);
  finish_->Set("_Grade", scene ? scene->ColorMatrix() : mat4(1));
  DrawFullScreen(picture_, light_, blur_, Gather);
  Blur(light_, blurred_, {1.0f, 2.5f});
  DrawFullScreen(picture_, nullptr, finish_);
}
}  // namespace Live
