#include "game/timeline/tracks/camera_tracks.h"

#include "engine/world.h"
#include "game/timeline/take.h"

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

void PVCameraSwitcherTrack::EachTarget(const SeeTarget& see) {
  for (PVCameraSwitcherKey& key : keys) {
    Ref<GameObject> object = key.camera ? key.camera->Object() : nullptr;
    see(object, key.cameraPath);
    if (!object || object->Get<Camera>()) key.camera = object ? object->Get<Camera>() : nullptr;
  }
}
std::string PVCameraSwitcherTrack::TextOf(const PVKey& key) const {
  const auto& its = static_cast<const PVCameraSwitcherKey&>(key);
  return its.camera ? its.camera->Object()->name : its.HasTarget() ? "Color" : "None";
}
PVCameraSwitcherTrack::CameraFadeTuple PVCameraSwitcherTrack::GetCameraFadeTupleForFrame(float frame) const {
  const PVCameraSwitcherKey* const key = KeyBefore(frame);
  if (!key || key == &keys.back() || !key->still || key->cameraFadeType == Fade::None || key->ShowsTheSame(key[1]))
    return {};
  if (key->IsReversed()) return {key[1].frame, key[1].camera, key->camera, true};
  return {key->frame, key->camera, key[1].camera, false};
}

// Until a take shows something else, no other camera covers what this one shows, whatever their depths are. Cameras
// that only add to a picture stay in front of it.
static float BringToFront(const Ref<Camera>& shown) {
  static Ref<Camera> front;
  static float usual = 0;  // its own depth
  if (front == shown) return shown->depth;
  if (front) front->depth = usual;
  front = shown;
  usual = shown->depth;
  for (const Ref<Camera>& other : World::FindAll<Camera>())
    if (other != shown && other->IsEnabled() && other->clear == Camera::DepthAndColor && other->target == shown->target)
      shown->depth = std::max(shown->depth, other->depth + 0.25f);
  return shown->depth;
}

// Only the cameras that are seen draw.
void PVCameraSwitcherTrack::Show(const PVCameraSwitcherKey& shown) {
  if (overlay_ && !shown.HasTarget()) overlay_->SetEnabled(false);
  if (!shown.HasTarget()) return;
  static Ref<Camera> last;  // the overlay of the take that is shown
  // Without an overlay the take is being destroyed. The cameras are its own affair until another take shows something.
  if (!overlay_ && (last || !shown.camera)) return;
  for (const PVCameraSwitcherKey& key : keys)
    if (key.camera) key.camera->SetEnabled(key.camera == shown.camera || (key.camera == filmed_ && !stands_));
  if (!overlay_) return;
  if (last && last != overlay_) last->SetEnabled(false);  // a color that stood there would cover everything
  last = overlay_;
  overlay_->SetEnabled(next_ >= 0 || !shown.camera);
  overlay_->clear = shown.camera ? Camera::Nothing : Camera::DepthAndColor;
  overlay_->background = shown.color;
  float depth = shown.camera ? BringToFront(shown.camera) + 0.5f : BringToFront(overlay_);
  for (const PVCameraSwitcherKey& key : keys)
    if (key.camera) depth = std::max(depth, key.camera->depth + 0.5f);
  overlay_->depth = depth;
}

void PVCameraSwitcherTrack::Film(const Ref<Camera>& camera) {
  if (filmed_ != camera && filmed_) {
    filmed_->target = target_;
    filmed_->Culling.Remove(this);
    filmed_->Drawn.Remove(this);
  }
  if (filmed_ != camera && camera) {
    target_ = camera->target;
    camera->Culling.Add(this, &PVCameraSwitcherTrack::PoseStill);
    camera->Drawn.Add(this, &PVCameraSwitcherTrack::PoseBack);
  }
  filmed_ = camera;
  if (!camera) return;
  const vec2 size = ScreenSize();
  if (!picture_ || vec2(picture_->Width(), picture_->Height()) != size) {
    picture_ = Texture::Target(int(size.x), int(size.y));
    stands_ = false;
  }
  camera->target = picture_;
}

// A still shows the take at the frame of its key, also when the take has been sought into the change.
void PVCameraSwitcherTrack::PoseStill() {
  const int frame = GetCameraFadeTupleForFrame(moment_.frame).frame;
  const Ref<PVTakeData> take = Object()->GetAbove<PVTakeData>();
  if (!frame || float(frame) == moment_.frame || !take) return;
  isPosed_ = true;
  take->Preview({float(frame), moment_.frameRate});
}
void PVCameraSwitcherTrack::PoseBack() {
  if (!isPosed_) return;
  Object()->GetAbove<PVTakeData>()->Preview(moment_);
  isPosed_ = false;
}

void PVCameraSwitcherTrack::PreviewFrame(const Moment& moment) {
  if (isPosed_) return;
  moment_ = moment;
  if (!overlay_) {
    overlay_ = GameObject::Make("PVCameraFade", Object())->Add<Camera>();
    overlay_->layers = Layers(0u);
    overlay_->Drawn.Add(this, &PVCameraSwitcherTrack::Draw);
    fade_ = Material::Make("Camera-Fade");
  }
  const auto [from, to, share] = SpanAt(moment);
  const bool isChanging =
      to && from->cameraFadeType != Fade::None && from->HasTarget() && to->HasTarget() && !from->ShowsTheSame(*to);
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
  if (next_ < 0 || next_ >= std::ssize(keys)) return;
  DrawFullScreen(filmed_ ? Ref<Texture>(picture_) : nullptr, nullptr, fade_);
  stands_ = keys[size_t(next_ - 1)].still;
  if (stands_ && filmed_) filmed_->SetEnabled(false);
}
void PVCameraSwitcherTrack::Stop() {
  if (next_ < 0) return;
  const auto next = size_t(std::exchange(next_, -1));
  Film(nullptr);
  if (next >= keys.size()) return;  // an author has removed it
  Show(moment_.frame <= float(keys[next - 1].frame) ? keys[next - 1] : keys[next]);
}
}  // namespace Pavorine
