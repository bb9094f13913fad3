#include "game/ui/widgets/button.h"

namespace VX {
REGISTER(VX_Button)

void VX_Button::OnHold(const Touch& touch) {
  longPress = LongPressEnable ? longPressDurationThreshold : 0;
  Button::OnHold(touch);
}
void VX_Button::OnUp(const Touch& touch) {
  Button::OnUp(touch);
  onPushRelease();
}
void VX_Button::OnClick(const Touch& touch) {
  if (LongPressedCancelClick) Button::OnClick(touch);
  else if (isUsable) Click();
}
}  // namespace VX
