// Gives a face its expression, the direction of its eyes, and blinks. Without the keys of a song it blinks by itself.
#pragma once

#include "game/characters/facial/facial_controller.h"
#include "game/live/data/stage_keys.h"

namespace Live {
class FaceMotion : public Component {
  FIELDS_OF(FaceMotion, Component)

 public:
  static constexpr int frameOrder = FrameOrder::eyes;
  void SetPerson(int person);
  // Sets the possible targets of her eyes: the heads of the characters, by their slots, and the camera. From then on
  // only keys make her blink.
  void LookAround(std::vector<Ref<GameObject>> heads, Ref<GameObject> camera);
  void Apply(const Facial& key);
  void Awake() override;
  void LateUpdate() override;

 private:
  struct Preset {
    int LeftEyelid = 0, RightEyelid = 0, LeftEyebrow = 0, RightEyebrow = 0, LeftPupil = 0, RightPupil = 0;
    float LeftEyebrowPositionY = 0, RightEyebrowPositionY = 0, LeftEyePositionY = 0, CheekRate = 0;
    bool HighlightAnimationFlag = false;  // tears
    FIELDS(Preset, LeftEyelid, RightEyelid, LeftEyebrow, RightEyebrow, LeftPupil, RightPupil, LeftEyebrowPositionY,
           RightEyebrowPositionY, LeftEyePositionY, CheekRate, HighlightAnimationFlag)
  };
  struct Presets {
    std::vector<Preset> FacialPreset;
    FIELDS(Presets, FacialPreset)
  };
  vec2 GazeOf(const Preset& preset) const;
  int LidAt(int usual) const;

  Ref<FacialController> facialController_;
  Ref<GameObject> head_, camera_;
  std::vector<Ref<GameObject>> heads_;
  Presets presets_;
  int person_ = 1;
  Facial now_;
  std::optional<Facial> blink_;
  double blinkStart_ = 0;
  bool blinksByItself_ = true;
};
}  // namespace Live
