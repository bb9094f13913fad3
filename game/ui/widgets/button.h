// A button that also knows when it is held, and when it is let go:
//
//   plus_->onLongPress.Add(this, &NoteSpeed::BeginCounting);
//   plus_->onPushRelease.Add(this, &NoteSpeed::EndCounting);
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class VX_Button : public Button {
  FIELDS_OF(VX_Button, Button, LongPressEnable, longPressDurationThreshold, LongPressedCancelClick)

 public:
  bool LongPressEnable = false;
  float longPressDurationThreshold = 1;  // seconds
  bool LongPressedCancelClick = true;    // false: a long press is a click too, when it ends
  Event<>& onLongPress = LongPressed;    // once, while it is held
  Event<> onPushRelease;                 // wherever the finger is then, and when the button is hidden under it

  void OnHold(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  void OnClick(const Touch& touch) override;
};
}  // namespace VX
