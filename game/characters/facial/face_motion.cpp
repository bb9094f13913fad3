#include "game/characters/facial/face_motion.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

#include "engine/assets.h"
#include "engine/frame.h"

namespace Live {
REGISTER(FaceMotion)

static constexpr int kBlink[] = {0, 3, 8, 2, 1}, kSmilingBlink[] = {0, 3, 10, 11, 6};  // eyelids from open to closed
static constexpr float kApproach = 0.25f;  // share of the way that eyes move in a frame: fast, but never a jump

void FaceMotion::Awake() {
  facialController_ = Object()->Get<FacialController>();
  head_ = Object()->GetBelow("Head");
  presets_.FacialPreset.resize(30);
}

void FaceMotion::SetPerson(int person) {
  person_ = person;
  const std::string file = Format("concerts/faces/facial{0:000}", person);
  const Ref<TextFile> presets = BuiltIn<TextFile>(file);
  if (!presets || !FromJson(presets->text, presets_, file)) presets_ = {};
  presets_.FacialPreset.resize(std::max<size_t>(presets_.FacialPreset.size(), 30));
}

void FaceMotion::LookAround(std::vector<Ref<GameObject>> heads, Ref<GameObject> camera) {
  heads_ = std::move(heads);
  camera_ = camera;
  blinksByItself_ = false;
  blink_.reset();
}

// The direction of her eyes, from -1 to 1, to her right and up.
vec2 FaceMotion::GazeOf(const Preset& preset) const {
  const vec3 from = head_->PointToWorld({0, 0.1f, 0}), ahead = head_->VectorToWorld({0, 0, 1});
  vec3 to = from + ahead;
  const size_t other = size_t(now_.forcusCharacter);
  if (now_.Enables(now_.AtObject) && camera_) to = camera_->Position();
  else if (now_.Enables(now_.AtCharacter) && other < heads_.size() && heads_[other])
    to = heads_[other]->PointToWorld({0, 0.1f, 0});
  else if (now_.eyeLocatorAnimationId == 38) to += head_->VectorToWorld({0.5f, 0, 0});
  else if (now_.eyeLocatorAnimationId == 39) to -= head_->VectorToWorld({0.5f, 0, 0});
  const vec3 seen = glm::conjugate(head_->Rotation()) * (to - from);
  const float aside = glm::degrees(std::atan2(seen.x, seen.z));
  const float up = glm::degrees(std::atan2(seen.y, glm::length(vec2(seen.x, seen.z))));
  return {Clamp(aside / 80, -0.7f, 0.7f), Clamp(up / 60, -0.4f, 0.4f) + preset.LeftEyePositionY};
}

int FaceMotion::LidAt(int usual) const {
  if (!blink_) return usual;
  const float share = Clamp01(float(Now.time - blinkStart_) / (0.1f * std::max(blink_->blinkSpeedRate, 0.01f)));
  const int step = Round(4 * (blink_->isCloseEye ? share : 1 - share));
  return step ? (blink_->isSmileBlink ? kSmilingBlink : kBlink)[step] : usual;
}

void FaceMotion::Apply(const Facial& key) {
  if (key.facialType == FacialType::EyeAutoAnimation) {
    blink_ = key;
    blinkStart_ = Now.time;
    return;
  }
  now_ = key;
  if (blink_ && !blink_->isCloseEye) blink_.reset();
}

void FaceMotion::LateUpdate() {
  // Everybody blinks in a rhythm of her own.
  const bool isBlinking = std::fmod(Now.time, 3.1 + 0.4 * person_) < 0.15;
  if (blinksByItself_ && isBlinking != (blink_ && blink_->isCloseEye)) {
    Facial key;
    key.facialType = FacialType::EyeAutoAnimation;
    key.isCloseEye = isBlinking;
    key.blinkSpeedRate = 1;
    Apply(key);
  }

  const Preset& preset = presets_.FacialPreset[size_t(now_.FacialPresetIndex) % presets_.FacialPreset.size()];
  FacialController& face = *facialController_;
  const vec2 gaze = Lerp(vec2(face.leftEyePositionX, face.leftEyePositionY), GazeOf(preset), kApproach);
  face.leftEyePositionX = face.rightEyePositionX = gaze.x;
  face.leftEyePositionY = face.rightEyePositionY = gaze.y;
  face.leftEyelid = LidAt(preset.LeftEyelid);
  face.rightEyelid = LidAt(preset.RightEyelid);
  face.leftEyebrow = preset.LeftEyebrow;
  face.rightEyebrow = preset.RightEyebrow;
  face.leftEyebrowPositionY = preset.LeftEyebrowPositionY;
  face.rightEyebrowPositionY = preset.RightEyebrowPositionY;
  face.leftPupil = preset.LeftPupil;
  face.rightPupil = preset.RightPupil;
  face.highlightAnimationFlag = preset.HighlightAnimationFlag;
  face.cheekRate += (preset.CheekRate - face.cheekRate) * kApproach;
}
}  // namespace Live
