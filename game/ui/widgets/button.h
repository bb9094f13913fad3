// A button with events for a long press and for its release:
//
//   plus_->onLongPress.Add(this, &NoteSpeed::BeginCounting);
//   plus_->onPushRelease.Add(this, &NoteSpeed::EndCounting);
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
  Event<> onPushRelease;  // fires wherever the finger is, also when the button is hidden during the press

  void OnHold(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  void OnClick(const Touch& touch) override;
};
}  // namespace VX
