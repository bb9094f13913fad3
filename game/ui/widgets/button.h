// A button that can also be held:
//
//   plus_->onCount.Add(this, [this] { Change(1); });
#pragma once

#include "engine/button.h"
#include "game/framework/words.h"

namespace VX {
class VX_Button : public Button {
  FIELDS_OF(VX_Button, Button, LongPressEnable, longPressDurationThreshold, LongPressedCancelClick)

 public:
  bool LongPressEnable = false;
  float longPressDurationThreshold = 1;  // seconds
  bool LongPressedCancelClick = true;    // false lets the release of a long press count as a click
  Event<>& onLongPress = LongPressed;    // fires once during the press
  Event<> onPushRelease;                 // fires whenever the finger is lifted, wherever that is
  Event<> onCount;                       // fires with a click, and again and again while a usable button is held

  void Awake() override;
  void OnHold(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  void OnClick(const Touch& touch) override;

 private:
  Task Count();
  TaskHandle counting_;
};
}  // namespace VX
