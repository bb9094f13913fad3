// Eyes, brows and cheeks: what she feels, whom she looks at, and blinking.
#pragma once

#include "engine/renderer.h"
#include "game/live/data/stage_keys.h"

namespace Live {
using namespace engine;

class Face {
 public:
  void Find(GameObject& body, Ref<MeshRenderer> head, int person);
  void Know(std::vector<Ref<GameObject>> heads) { heads_ = std::move(heads); }  // from the left
  void Take(const Live::Facial& key);
  void Step(double moment, bool isNew);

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
  int LidOf(double moment, int usual) const;
  int PartOf(std::string_view name) const;
  void ShowSide(const Preset& preset, double moment, bool isRight);

  Ref<GameObject> head_, viewer_;
  std::vector<Ref<GameObject>> heads_;
  Ref<MeshRenderer> renderer_;
  int eyes_[2], brows_[2], cheek_;  // parts of the renderer; left, right
  Presets presets_;
  Live::Facial now_;
  std::optional<Live::Facial> blink_;
  vec2 gaze_{0};
  float blush_ = 0;
};
}  // namespace Live
