#include <cmath>

#include "engine/canvas/canvases.h"
#include "engine/tween.h"

namespace engine {
REGISTER(Button)
REGISTER(Toggle)
REGISTER(Slider)

void Button::Press(bool isDown) {
  if (std::exchange(isDown_, isDown) == isDown) return;
  constexpr float down = 0.06f, up = 0.14f;
  const auto move = [this, isDown](float press) {
    if (isDown_ == isDown) press_ = press;  // otherwise the button was pressed again before it was up
  };
  Animate(this, press_, isDown, isDown ? down : up, move, isDown ? Ease::Linear : Ease::OutBack);
}
void Button::OnDown(const Touch&) {
  isLong_ = hasLeft_ = false;
  since_ = Now.time;
  if (isUsable) Press(true);
}
void Button::OnHold(const Touch& touch) {
  const bool isInside = Canvases::ListenerAt(touch.position) == this;  // also on a label outside of its rectangle
  hasLeft_ |= !isInside;  // a finger that returns to the button can still click, but not make a long press
  Press(isInside && isUsable);
  if (!isUsable || longPress <= 0 || isLong_ || hasLeft_ || Now.time - since_ <= longPress) return;
  isLong_ = true;
  LongPressed();
}
void Button::OnUp(const Touch&) { Press(false); }
Event<Button&> Button::AnyClicked;
void Button::Click() {
  const Ref<Button> self = this;
  AnyClicked(*this);
  if (self) Clicked();
}
void Button::OnClick(const Touch&) {
  if (isUsable && !isLong_) Click();
}
void Button::BeforeDrawing() {
  constexpr Color grey{0.298f, 0.42f, 0.459f, 1};
  ink_ = !isUsable && disabled ? grey : kClear;
  if (!pressed && !disabled) return;
  if (const Ref<Image> face = Object()->Get<Image>())
    face->standIn = !isUsable ? disabled : press_ > 0 && isDown_ ? pressed : nullptr;
}

void Toggle::SetOn(bool on) {
  if (isOn_ == on) return;
  isOn_ = on;
  BeforeDrawing();
  if (on && group) {
    const Ref<Canvas> canvas = Object()->GetAbove<Canvas>();
    const Ref<GameObject> all = canvas ? canvas->Object() : Object()->Parent();
    if (all)
      for (const Ref<Toggle>& other : all->GetAllBelow<Toggle>(Search::All))
        if (other && other != this && other->group == group) other->SetOn(false);
  }
  Changed(on);
}
void Toggle::OnClick(const Touch& touch) {
  const Ref<Toggle> self = this;
  if (isUsable && !(group && isOn_)) SetOn(!isOn_);
  if (self) Button::OnClick(touch);
}
void Toggle::BeforeDrawing() {
  if (mark && mark->IsActive() != isOn_) mark->SetActive(isOn_);
  if (blank && blank->IsActive() == isOn_) blank->SetActive(!isOn_);
  Button::BeforeDrawing();
  if (isOn_ && isUsable) ink_ = ink;
}

// ---- sliders

void Slider::SetValue(float value) {
  value = std::fmax(min, std::fmin(max, isWhole ? float(Round(value)) : value));
  if (std::exchange(value_, value) == value) return;
  BeforeDrawing();
  Changed(value);
}
void Slider::Move(float value) {
  const Raised moving(isMoved);
  if (isUsable) SetValue(value);
}
float Slider::ShareAt(const Touch& touch) const {
  const Rect area = Object()->Area();
  return area.size.x > 0 ? (touch.On(*Object()).x - area.min.x) / area.size.x : 0;
}
static float ShareOf(float value, float min, float max) { return max > min ? Clamp01((value - min) / (max - min)) : 0; }

// Inside a list, only horizontal movements drag the slider.
bool Slider::TakesDrag(vec2 way) { return std::abs(way.x) >= 0.5f && std::abs(way.x) >= std::abs(way.y); }
void Slider::OnDown(const Touch& touch) {
  const float share = ShareOf(value_, min, max), finger = ShareAt(touch);
  const float half = handle ? handle->Area().size.x / 2 : 0;
  const bool isOnHandle = std::abs(finger - share) * Object()->Area().size.x <= half;
  grip_ = isOnHandle ? share - finger : 0;  // a touch beside the handle moves it there
}
void Slider::OnDrag(const Touch& touch) { Move(min + (max - min) * Clamp01(ShareAt(touch) + grip_)); }
void Slider::OnClick(const Touch& touch) { OnDrag(touch); }
bool Slider::OnScroll(vec2 steps) {
  const float step = isWhole ? 1 : (max - min) / 20;
  Move(value_ + (steps.x + steps.y) * step);
  return true;
}
void Slider::BeforeDrawing() {
  const float share = ShareOf(value_, min, max);
  if (handle) handle->anchorMin.x = handle->anchorMax.x = share;
  if (filled) filled->anchorMax.x = share;
}
}  // namespace engine
