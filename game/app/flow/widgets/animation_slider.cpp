#include "game/app/flow/widgets/animation_slider.h"

namespace Live {
REGISTER(AnimationSlider)
REGISTER(AnimationSliderStamina)

void AnimationSlider::Awake() {
  slider_ = Object()->Get<Slider>();
  slider_->min = 0;
  slider_->max = 1;
}
float AnimationSlider::CalcSliderValue(float value) const {
  return MaxValue == MinValue ? 0 : Clamp01((value - MinValue) / (MaxValue - MinValue));
}
float AnimationSlider::GetSliderValue(float times) {
  const float rest = times - std::floor(times);
  return times >= 1 && rest == 0 ? 1 : rest;
}
void AnimationSlider::Refresh() {
  movement_.Stop();
  slider_->SetValue(CalcSliderValue(NowValue));
}
void AnimationSlider::Animate(float fromValue, float toValue) {
  movement_.Stop();
  const float from = CalcSliderValue(fromValue), to = CalcSliderValue(toValue);
  const float seconds = isSpeedBase ? std::abs(to - from) / std::max(animationDuration, 1e-3f) : animationDuration;
  slider_->SetValue(from);
  movement_ = engine::Animate(
      this, from, to, seconds, [this](float share) { slider_->SetValue(share); }, EaseOf(easeType));
}
}  // namespace Live
