#include "game/ui/widgets/event_trigger.h"

#include "engine/machine.h"

namespace VX {
REGISTER(EventTrigger)

STAYING_ACTION(LIVE_EventTrigger_OnEvent, OwnerObject _targetEventTrigger, EventTrigger::Type _eventTriggerType,
               EventName _onEvent) {
  _targetEventTrigger.Get<EventTrigger>()->Happened.Add(this, [=, this](EventTrigger::Type type) {
    if (type == _eventTriggerType) Send(_onEvent);
  });
}
}  // namespace VX
