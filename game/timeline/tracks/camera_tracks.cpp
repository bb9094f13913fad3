#include "game/timeline/tracks/camera_tracks.h"

#include "game/timeline/target.h"

namespace Pavorine {
REGISTER(PVCameraSwitcherTrack)

std::array<float, 8> PVCameraSwitcherKey::Parameters() const {
  static constexpr std::array<float, 8> defaults[] = {{},
                                                      {0, 5},
                                                      {0, 0, 0.5f},
                                                      {0, 0.5f, 0.5f},
                                                      {0, 2.5f, 0.5f, 0.5f},
                                                      {},
                                                      {0, 6, 50, 0, 0.5f, 0.5f, 0.5f, 0.5f},
                                                      {0, 6, 0, 3, -3},
                                                      {0, 0.25f},
                                                      {0, 0, 0.5f, 0.5f},
                                                      {0, 0.5f, 0.5f}};
  std::array<float, 8> all = defaults[size_t(cameraFadeType)];
  std::copy_n(cameraFadeParameters.begin(), std::min(cameraFadeParameters.size(), all.size()), all.begin());
  return all;
}
bool PVCameraSwitcherKey::IsReversed() const {
  const bool isIris = cameraFadeType >= Fade::IrisBox && cameraFadeType <= Fade::IrisShape;
  return isIris && cameraFadeType != Fade::None && Parameters()[0] == 1;
}

void PVCameraSwitcherTrack::FindTargets(const Ref<GameObject>& root) {
  for (PVCameraSwitcherKey& key : keys)
    if (const auto found = key.camera ? nullptr : PVUtil::GetTarget(root, key.cameraPath))
      key.camera = found->Get<Camera>();
}

// Only the cameras that are seen draw.
void PVCameraSwitcherTrack::Show(const PVCameraSwitcherKey& shown) {
  float depth = shown.camera ? shown.camera->depth : 0;
  for (const PVCameraSwitcherKey& key : keys) {
    if (!key.camera) continue;
    depth = std::max(depth, key.camera->depth);
    key.camera->SetEnabled(key.camera == shown.camera || (key.camera == filmed_ && !stands_));
  }
  overlay_->SetEnabled(next_ >= 0 || !shown.camera);
  overlay_->depth = depth + 0.5f;
  overlay_->clear = shown.camera ? Camera::Nothing : Camera::DepthAndColor;
  overlay_->background = shown.color;
}

void PVCameraSwitcherTrack::Film(const Ref<Camera>& camera) {
  if (filmed_ != camera && filmed_) filmed_->target = target_;
  if (filmed_ != camera && camera) target_ = camera->target;
  filmed_ = camera;
  if (!camera) return;
  const vec2 size = ScreenSize();
  if (!picture_ || vec2(picture_->Width(), picture_->Height()) != size) {
    picture_ = Texture::Target(int(size.x), int(size.y));
    stands_ = false;
  }
  camera->target = picture_;
}

void PVCameraSwitcherTrack::PreviewFrame(const Moment& moment) {
  if (!overlay_) {
    overlay_ = GameObject::Make("PVCameraFade", Object())->Add<Camera>();
    overlay_->layers = Layers(0u);
    overlay_->Drawn.Add(this, &PVCameraSwitcherTrack::Draw);
    fade_ = Material::Make("Camera-Fade");
  }
  const auto [from, to, share] = SpanAt(moment);
  const bool isChanging = to && from->cameraFadeType != Fade::None && !from->ShowsTheSame(*to);
  if (const ptrdiff_t next = isChanging ? to - keys.data() : -1; std::exchange(next_, next) != next) stands_ = false;
  if (!isChanging) {
    Film(nullptr);
    return Show(*from);
  }
  const bool isReversed = from->IsReversed();
  const PVCameraSwitcherKey& front = isReversed ? *to : *from;
  Film(front.camera);
  Show(isReversed ? *from : *to);

  const std::array<float, 8> numbers = from->Parameters();
  fade_->Set("_Tint", front.camera ? kWhite : front.color);
  fade_->Set("_Shape", from->irisShape);
  fade_->Set("_HasShape", from->irisShape ? 1.0f : 0.0f);
  fade_->Set("_Kind", float(from->cameraFadeType));
  fade_->Set("_Value", 1 - share);
  fade_->Set("_Percent", (moment.frame - float(from->frame)) / float(to->frame - from->frame));
  fade_->Set("_First", vec4(numbers[0], numbers[1], numbers[2], numbers[3]));
  fade_->Set("_Second", vec4(numbers[4], numbers[5], numbers[6], numbers[7]));
}
void PVCameraSwitcherTrack::Draw() {
  if (next_ < 0) return;
  DrawFullScreen(filmed_ ? Ref<Texture>(picture_) : nullptr, nullptr, fade_);
  stands_ = keys[size_t(next_ - 1)].still;
}
void PVCameraSwitcherTrack::Stop() {
  if (next_ < 0) return;
  const PVCameraSwitcherKey& next = keys[size_t(std::exchange(next_, -1))];
  Film(nullptr);
  Show(next);
}
}  // namespace Pavorine
