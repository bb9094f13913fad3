// The framework's actions for state machines.
#include "game/ui/core_logic.h"
#include "game/ui/scene/vxe_actions_base.h"

namespace VX {
REGISTER(VXE_OnActiveBeginActions)
REGISTER(VXE_OnActiveEndActions)
REGISTER(VXE_OnActivatedActions)
REGISTER(VXE_OnDeactiveBeginActions)
REGISTER(VXE_OnDeactiveEndActions)

void VXE_ActionsBase::Invoke() const {
  for (const auto& [target, method, argument] :
       std::vector(events))  // a copy, because a call may destroy this component
    if (!target->Send(method, argument)) LogError("{0} has no method {1}", target->name, method);
}

namespace {
class VXE_CoreLogic_EventSend : public Action {
  FIELDS_OF(VXE_CoreLogic_EventSend, Action, tagetObject, eventName)
  OwnerObject tagetObject;
  In<std::string> eventName;

  After OnEnter() override {
    CoreLogic::BroadcastEventLessThanGameObject(Id(*eventName), *tagetObject);
    return Finished;
  }
};
REGISTER(VXE_CoreLogic_EventSend)

// Finishes when all machines that took the event are in this state.
class VXE_CoreLogic_EventSendAndWait : public Action {
  FIELDS_OF(VXE_CoreLogic_EventSendAndWait, Action, tagetObject, eventName, WaitStateName)
  OwnerObject tagetObject;
  In<std::string> eventName, WaitStateName;

  After OnEnter() override {
    StartTask(SendAndWait());
    return Stays;
  }
  Task SendAndWait() {
    co_await CoreLogic::BroadcastEventFinishWaitLessThanGameObject(Id(*eventName), Id(*WaitStateName), *tagetObject);
    Finish();
  }
};
REGISTER(VXE_CoreLogic_EventSendAndWait)

class VXE_InstantiateObject : public Action {
  FIELDS_OF(VXE_InstantiateObject, Action, targetGameObject, parentTransform, position, rotation, storeObject)
  In<Ref<GameObject>> targetGameObject;
  OwnerObject parentTransform;
  In<vec3> position, rotation;  // the template's own values unless they are given
  Out<Ref<GameObject>> storeObject;

  After OnEnter() override {
    const Ref<GameObject> made = Copy(*targetGameObject, *parentTransform);
    if (!position.IsNone()) made->localPosition = *position;
    if (!rotation.IsNone()) made->SetLocalAngles(*rotation);
    storeObject = made;
    return Finished;
  }
};
REGISTER(VXE_InstantiateObject)

// A loop: sends its event for each pass, whose states lead back to this action. Finishes after the last pass.
class VXE_Loop : public Action {
  FIELDS_OF(VXE_Loop, Action, roopCount, roopEvent, roopIndex, isBreak)
  In<int> roopCount;
  EventName roopEvent;
  Out<int> roopIndex;
  InOut<bool> isBreak;  // a pass sets it to end the loop
  int index_ = -1;

  After OnEnter() override {
    if (index_ < 0) roopIndex = -1;
    if (!*isBreak) {
      roopIndex = ++index_;
      if (index_ < *roopCount) {
        Send(roopEvent);
        return Stays;
      }
    }
    isBreak = false;
    index_ = -1;
    return Finished;
  }
};
REGISTER(VXE_Loop)
}  // namespace
}  // namespace VX
