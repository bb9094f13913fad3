#include "game/app/flow/widgets/animation_slider.h"

namespace Live {
REGISTER(AnimationSlider)
REGISTER(AnimationSliderStamina)

void AnimationSlider::Awake() {
  slider_ = Object()->Get<Slider>();
  slider_->min = 0;
  slider_->max = 1;
}
float AnimationSlider::Share(float value) const {
  return MaxValue == MinValue ? 0 : Clamp01((value - MinValue) / (MaxValue - MinValue));
}
void AnimationSlider::Refresh() {
  movement_.Stop();
  slider_->SetValue(Share(NowValue));
}
void AnimationSlider::Animate(float fromValue, float toValue) {
  movement_.Stop();
  const float from = Share(fromValue), to = Share(toValue);
  const float seconds = isSpeedBase ? std::abs(to - from) / std::max(animationDuration, 1e-3f) : animationDuration;
  slider_->SetValue(from);
  movement_ = engine::Animate(
      this, from, to, seconds, [this](float share) { slider_->SetValue(share); }, EaseOf(easeType));
}
}  // namespace Live
