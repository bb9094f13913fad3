// Buttons and toggles.
#include "engine/machine.h"
#include "game/ui/widgets/button.h"

namespace VX {
STAYING_ACTION(VXE_Button_OnLongPress, OwnerObject buttonObject, EventName sendEvent) {
  const Ref<VX_Button> button = buttonObject.Get<VX_Button>();
  if (!Assert(button, "{0} has no VX_Button", (*buttonObject)->name)) return Finish();
  button->LongPressEnable = true;
  button->onLongPress.Add(this, [=, this] { Send(sendEvent); });
}
ACTION(VXE_Button_SetLongPressDurationThreshold, OwnerObject buttonObject, float longPressDurationThreshold) {
  buttonObject.Get<VX_Button>()->longPressDurationThreshold = longPressDurationThreshold;
}

// Before it sends the event, it writes each value in `var` to the variable at the same index of `augment`.
static void Hand(const std::vector<AnyValue>& from, const std::vector<AnyValue>& to) {
  for (size_t i = 0; i < std::min(from.size(), to.size()); ++i) to[i] = *from[i];
}
STAYING_ACTION(LIVE_Button_OnClickEventWithArgument, OwnerObject buttonObject, EventName sendEvent,
               const std::vector<AnyValue>& _var, const std::vector<AnyValue>& _augment) {
  buttonObject.Get<Button>()->Clicked.Add(this, [=, this] {
    Hand(_var, _augment);
    Send(sendEvent);
  });
}
STAYING_ACTION(LIVE_Button_OnLongPressEventWithArgument, OwnerObject buttonObject, EventName sendEvent,
               const std::vector<AnyValue>& _var, const std::vector<AnyValue>& _augment) {
  buttonObject.Get<VX_Button>()->onLongPress.Add(this, [=, this] {
    Hand(_var, _augment);
    Send(sendEvent);
  });
}

REPEATED_ACTION(LIVE_Button_SetInteractable, OwnerObject button, bool intaractable) {
  button.Get<Button>()->isUsable = intaractable;
}
REPEATED_ACTION(LIVE_Button_GetInteractable, OwnerObject button, bool& intaractable) {
  intaractable = button.Get<Button>()->isUsable;
}
ACTION(LIVE_Toggle_SetInteractable, OwnerObject toggle, bool intaractable) {
  toggle.Get<Toggle>()->isUsable = intaractable;
}
}  // namespace VX
