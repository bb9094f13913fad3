// A slider that shows a value between two others, and can move from one value to the next:
//
//   exp_->MaxValue = needed;
//   exp_->Animate(before, after);
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/app/flow/instant_behaviour.h"

namespace Live {
class AnimationSlider : public Component, public IUIRefresh {
  FIELDS_OF(AnimationSlider, Component, easeType, isSpeedBase, animationDuration, AnimationFromValue, AnimationToValue,
            MaxValue, MinValue, NowValue)

 public:
  int easeType = int(Ease::Linear);
  bool isSpeedBase = false;     // animationDuration is a speed: how often it could fill the slider in a second
  float animationDuration = 3;  // seconds
  float AnimationFromValue = 0, AnimationToValue = 0;
  float MaxValue = 1, MinValue = 0;
  float NowValue = 0;

  void Awake() override;
  void Refresh() override;  // shows NowValue at once
  void Animate() { Animate(AnimationFromValue, AnimationToValue); }
  void Animate(float fromValue, float toValue);
  bool IsAnimating() const { return !movement_.IsOver(); }

  float CalcSliderValue(float value) const;  // the place between MinValue and MaxValue, from 0 to 1
  // For a bar that fills several times: 1.5 is half full, and 2 is full.
  static float GetSliderValue(float times);
  void SetSliderValue(float times) { slider_->SetValue(GetSliderValue(times)); }

 private:
  Ref<Slider> slider_;
  Tween movement_;
};

// Tells sliders of stamina apart from others.
class AnimationSliderStamina : public AnimationSlider {
  FIELDS_OF(AnimationSliderStamina, AnimationSlider)
};
}  // namespace Live
