// The eyes, brows and cheeks of a dancer: her expression, the direction of her eyes, and blinking.
#pragma once

#include "engine/renderer.h"
#include "game/live/data/stage_keys.h"

namespace Live {
using namespace engine;

class Face {
 public:
  void Attach(GameObject& body, Ref<MeshRenderer> head, int person);
  // Sets the possible targets of her eyes: the other dancers, from the left, and the camera. From then on only keys
  // make her blink.
  void LookAround(std::vector<Ref<GameObject>> heads, Ref<GameObject> camera);
  void Apply(const Facial& key);
  void Update(double seconds, bool hasJumped);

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
  int LidAt(double seconds, int usual) const;
  int FindMaterial(std::string_view name) const;
  void ShowSide(const Preset& preset, double seconds, bool isRight);

  Ref<GameObject> head_, camera_;
  std::vector<Ref<GameObject>> heads_;
  Ref<MeshRenderer> renderer_;
  int eyes_[2], brows_[2], cheek_;  // materials of the renderer; left, right
  Presets presets_;
  Facial now_;
  std::optional<Facial> blink_;
  vec2 gaze_{0};
  float blush_ = 0;
};
}  // namespace Live
