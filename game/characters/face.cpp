#include "game/characters/face.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

#include "engine/assets.h"
#include "engine/rotation.h"

namespace Live {
// An eyelid is two cells of the eye texture, given as column and row from below. A closed one has no white.
struct Lid {
  vec2 white, lashes;
};
static constexpr vec2 kNone{-1};
static constexpr Lid kLids[] = {{{1, 4}, {1, 6}}, {kNone, {0, 5}},  {{4, 4}, {4, 6}}, {{2, 4}, {2, 6}},
                                {{0, 4}, {0, 6}}, {{0, 4}, {0, 6}}, {kNone, {2, 5}},  {{4, 5}, {1, 5}},
                                {{3, 4}, {3, 6}}, {kNone, {3, 5}},  {{1, 2}, {0, 2}}, {{3, 2}, {2, 2}}};
static constexpr vec2 kBrows[] = {{0, 3}, {0, 1}, {0, 2}, {1, 2}, {1, 3}, {0, 0}, {1, 1}};
static constexpr int kBlink[] = {0, 3, 8, 2, 1}, kSmilingBlink[] = {0, 3, 10, 11, 6};
static const vec2 kEyeCell = vec2(204, 146) / 1024.0f, kBrowCell = vec2(170, 128) / 512.0f;
static const vec2 kGazeArea = vec2(20, 8) / 1024.0f;
static constexpr float kBrowArea = 30 / 512.0f;
static constexpr float kApproach = 0.25f;  // share of the way that eyes move in a frame: fast, but never a jump

int Face::FindMaterial(std::string_view name) const {
  for (size_t i = 0; i < renderer_->materials.size(); ++i)
    if (renderer_->materials[i]->name == name) return int(i);
  Fail("a head without " + std::string(name));
}

void Face::Attach(GameObject& body, Ref<MeshRenderer> head, int person) {
  head_ = body.GetBelow("Head");
  renderer_ = head;
  for (const int i : {0, 1}) {
    eyes_[i] = FindMaterial(i ? "eye_R" : "eye_L");
    brows_[i] = FindMaterial(i ? "brow_R" : "brow_L");
  }
  cheek_ = FindMaterial("cheek");
  const std::string presets = Format("concerts/faces/facial{0:000}", person);
  if (!FromJson(BuiltIn<TextFile>(presets)->text, presets_, presets)) presets_ = {};
  presets_.FacialPreset.resize(std::max<size_t>(presets_.FacialPreset.size(), 30));
}

void Face::LookAround(std::vector<Ref<GameObject>> heads, Ref<GameObject> camera) {
  heads_ = std::move(heads);
  camera_ = camera;
  blink_.reset();
}

// The direction of her eyes, from -1 to 1, to her right and up.
vec2 Face::GazeOf(const Preset& preset) const {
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

int Face::LidAt(double seconds, int usual) const {
  if (!blink_) return usual;
  const float share = Clamp01(float(seconds - blink_->ElapsedTime) / (0.1f * std::max(blink_->blinkSpeedRate, 0.01f)));
  const int step = Round(4 * (blink_->isCloseEye ? share : 1 - share));
  return step ? (blink_->isSmileBlink ? kSmilingBlink : kBlink)[step] : usual;
}

void Face::ShowSide(const Preset& preset, double seconds, bool isRight) {
  const float side = isRight ? 1 : 0;
  const Lid& lid = kLids[size_t(LidAt(seconds, isRight ? preset.RightEyelid : preset.LeftEyelid)) % std::size(kLids)];
  const vec2 first(1, 4), white = lid.white == kNone ? first : lid.white;
  const float pupil = float(isRight ? preset.RightPupil : preset.LeftPupil);
  const vec2 shine = preset.HighlightAnimationFlag ? vec2(2 + side, 3) : vec2(side, 3);
  const vec2 gaze = gaze_ * vec2(isRight ? 1 : -1, 1) * kGazeArea;
  Material& eye = renderer_->OwnMaterial(eyes_[isRight]);
  eye.Set("_Cells", vec4((white - first) * kEyeCell, (lid.lashes - first) * kEyeCell));
  eye.Set("_Pupil", vec4((vec2(side + 2 * pupil, 1) - first) * kEyeCell - gaze, (shine - first) * kEyeCell - gaze));
  eye.Set("_Open", lid.white == kNone ? 0 : 1);

  const vec2 brow = kBrows[size_t(isRight ? preset.RightEyebrow : preset.LeftEyebrow) % std::size(kBrows)];
  const float up = isRight ? preset.RightEyebrowPositionY : preset.LeftEyebrowPositionY;
  const vec2 cell = (brow - kBrows[0]) * kBrowCell - vec2(0, up * kBrowArea);
  renderer_->OwnMaterial(brows_[isRight]).Set("_Cell", vec4(cell, 0, 0));
}

void Face::Apply(const Facial& key) {
  if (key.facialType == FacialType::EyeAutoAnimation) {
    blink_ = key;
    return;
  }
  now_ = key;
  if (blink_ && !blink_->isCloseEye) blink_.reset();
}

void Face::Update(double seconds, bool hasJumped) {
  const Preset& preset = presets_.FacialPreset[size_t(now_.FacialPresetIndex) % presets_.FacialPreset.size()];
  const float share = hasJumped ? 1 : kApproach;
  gaze_ += (GazeOf(preset) - gaze_) * share;
  blush_ += (preset.CheekRate - blush_) * share;
  for (const bool isRight : {false, true}) ShowSide(preset, seconds, isRight);
  renderer_->OwnMaterial(cheek_).Set("_Strength", blush_);
}
}  // namespace Live
