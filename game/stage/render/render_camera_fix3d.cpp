#include "game/stage/render/render_camera_fix3d.h"

#include <algorithm>
#include <utility>

#include <glm/mat4x4.hpp>

#include "engine/device.h"
#include "game/stage/render/render_camera_dof_near.h"
#include "game/stage/render/render_parameters.h"
#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(RenderCameraFix3D)

static constexpr int kReduction = 4;  // blurred pictures have a quarter of the size
// Antialiasing by quality. Without samples the picture is not finished, and the camera draws to the screen, unless that
// has more pixels than a picture needs.
static constexpr int kSamples[] = {0, 0, 2, 4};
enum BlurPass { Gather, Across, Up, Shrink, ShrinkMarked };
enum CoverPass { Behind, Dancers, MarkNothing, MarkBehind, MarkBefore, HideLight };

void RenderCameraFix3D::Awake() {
  instance_ = this;
  camera_ = Object()->Get<Camera>();
  camera_->Drawn.Add(this, &RenderCameraFix3D::Finish);
  blur_ = Material::Make("Glow");
  cover_ = Material::Make("out-of-focus");
  finish_ = Material::Make("Finish");
  LateUpdate();
}

bool RenderCameraFix3D::Sees(const Bounds& box) {
  if (!instance_) return false;
  const Camera& camera = *instance_->camera_;
  return camera.Sees(box) || camera.Sees({box.center * vec3(1, -1, 1), box.size});
}

Ref<Texture> RenderCameraFix3D::BackScreen(bool isHighQuality) {
  if (!instance_ || Quality() < 1) return nullptr;
  instance_->isWatched_ = true;
  instance_->isWatchedSmall_ |= !isHighQuality;
  const bool isThere = isHighQuality ? instance_->hasScreen_ : instance_->hasSmallScreen_;
  return isThere ? Ref<Texture>(isHighQuality ? instance_->screen_ : instance_->smallScreen_) : nullptr;
}

void RenderCameraFix3D::LateUpdate() {
  const auto [width, height, rate] = RenderUtil::GetRenderSize();
  const bool isFinished = kSamples[Quality()] > 0;
  // The first frame prepares the shader for the screens.
  const bool isShown = Quality() == 1 && (isWatched_ || hasScreen_ || quality_ != 1);
  // While the result shows one of the dancers, her picture takes the memory of this one.
  const bool isNeeded = camera_->IsEnabled() && (isFinished || isShown || vec2(width, height) != ScreenSize());
  const bool fits = isNeeded ? RenderUtil::HasSize(picture_, width, height) : !picture_;
  if (quality_ == Quality() && fits) return;
  quality_ = Quality();
  for (Own<Texture>* texture : {&picture_, &light_, &blurred_, &soft_, &softer_, &screen_, &smallScreen_})
    *texture = {};
  camera_->target = nullptr;
  hasScreen_ = hasSmallScreen_ = false;
  if (!isNeeded) return;
  // Samples take a software renderer more than half as long again as the picture itself.
  const bool isSmoothedLater = quality_ == 2 && !Device::HasGraphicsProcessor();
  finish_->SetKeyword("SMOOTH", isSmoothedLater);
  picture_ = Texture::Target(width, height, Pixels::Rgba8, 24, isSmoothedLater ? 1 : std::max(1, kSamples[quality_]));
  camera_->target = picture_;
  const auto small = [=](int reduction) {
    return Texture::Target(std::max(1, width / reduction), std::max(1, height / reduction), Pixels::Rgba8, 0);
  };
  screen_ = small(kReduction);
  smallScreen_ = small(2 * kReduction);
  isNew_ = true;
  if (!isFinished) return;
  for (Own<Texture>* texture : {&light_, &blurred_, &soft_, &softer_}) *texture = small(kReduction);
  finish_->Set("_Light", light_);
}

void RenderCameraFix3D::Blur(Ref<Texture> picture, Ref<Texture> other, std::initializer_list<float> reaches) {
  for (const float reach : reaches) {
    blur_->Set("_Reach", reach);
    DrawFullScreen(picture, other, blur_, Across);
    DrawFullScreen(other, picture, blur_, Up);
  }
}

// The blurred picture covers the scene behind a plane across the view, or before it.
void RenderCameraFix3D::Cover(Ref<Texture> blurred, float distance, int pass) {
  const vec4 plane = camera_->Projection() * vec4(0, 0, -distance, 1);
  cover_->Set("_ProjPosZ", plane.z / plane.w);
  DrawFullScreen(blurred, picture_, cover_, pass);
}

// A driver compiles a shader when it first draws with it, and a song has no time for that. Nothing lies beyond the end
// of the view.
void RenderCameraFix3D::Prepare() {
  if (!std::exchange(isNew_, false)) return;
  SoftenBehind(camera_->far);
  Cover(soft_, camera_->far, Behind);
  Cover(soft_, camera_->far, Dancers);
  Cover(soft_, camera_->near, MarkBefore);
  DrawFullScreen(soft_, blurred_, cover_, HideLight);
  DrawFullScreen(picture_, screen_, blur_, Shrink);
}

// A dancer who is nearer stays out of the blurred picture. Otherwise her colors would shine around her.
void RenderCameraFix3D::SoftenBehind(float distance) {
  Cover(soft_, distance, MarkNothing);
  Cover(soft_, distance, MarkBehind);
  DrawFullScreen(picture_, soft_, blur_, ShrinkMarked);
  Blur(soft_, softer_, {1.0f});
}

// Another plane farther away softens the change.
void RenderCameraFix3D::BlurFar() {
  if (!RenderSceneParameter::IsEnabledDofFar()) return;
  const RenderSceneParameter& scene = *RenderSceneParameter::Instance();
  SoftenBehind(scene.dofFarEnd);
  if (scene.dofFarKind == DofFarKind::High) Blur(soft_, softer_, {2.0f});
  for (const float distance : {1.0f, 1.5f}) Cover(soft_, scene.dofFarEnd * distance, Behind);
}
void RenderCameraFix3D::BlurNear() {
  const auto camera = RenderCameraDofNear::Instance();
  const Ref<Texture> dancers = camera ? camera->Picture() : nullptr;
  if (!dancers) return;
  constexpr float end = 0.9999f;  // everything that was drawn is nearer
  cover_->Set("_ProjPosZ", end);
  DrawFullScreen(nullptr, dancers, cover_, MarkBefore);
  DrawFullScreen(dancers, soft_, blur_, ShrinkMarked);
  Blur(soft_, softer_, {float(soft_->Height()) / 225});  // a share of the height: one still knows who she is
  DrawFullScreen(soft_, light_, cover_, HideLight);
  Cover(soft_, camera->Distance(), Dancers);
}

void RenderCameraFix3D::ShowOnScreens() {
  hasScreen_ = std::exchange(isWatched_, false) || light_;  // always there when it costs little: a cut may need it
  hasSmallScreen_ = std::exchange(isWatchedSmall_, false);
  if (hasScreen_) DrawFullScreen(picture_, screen_, blur_, Shrink);
  if (hasSmallScreen_) DrawFullScreen(screen_, smallScreen_, blur_, Shrink);
}

void RenderCameraFix3D::Finish() {
  if (!picture_) return;
  if (!light_) {
    isWatched_ |= std::exchange(isNew_, false);
    ShowOnScreens();
    return DrawFullScreen(picture_, nullptr);
  }
  const auto scene = RenderSceneParameter::Instance();
  blur_->Set("_Diffusion", scene && scene->diffusionFlag ? std::max(scene->diffusionRate, 0.1f) : 0);
  DrawFullScreen(picture_, light_, blur_, Gather);  // before the alpha of the picture means something else
  Prepare();
  BlurFar();
  BlurNear();
  ShowOnScreens();
  finish_->Set("_Strength", strength_);
  finish_->Set("_Grade", scene ? scene->ColorMatrix() : mat4(1));
  Blur(light_, blurred_, {1.0f, 2.5f});
  const float blur = RenderSceneParameter::IsEnabledScreenBlur() ? Clamp01(scene->screenBlurRate) : 0;
  if (blur > 0) {  // the whole picture becomes soft
    DrawFullScreen(picture_, soft_, blur_, Shrink);
    Blur(soft_, softer_, {0.5f + 2 * blur});
  }
  finish_->Set("_Soft", soft_);
  finish_->Set("_Blur", std::min(1.0f, 2 * blur));
  DrawFullScreen(picture_, nullptr, finish_);
}
}  // namespace Live
