// Machines and scenes: events for other machines, loops, copies of templates, the phases of a scene.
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
ACTION(VXE_CoreLogic_EventSend, OwnerObject targetObject, const std::string& eventName) {
  CoreLogic::BroadcastEventLessThanGameObject(Id(eventName), *targetObject);
}

// Tells the machines above this one, like the cell of a list its screen. They need a global transition for the event.
ACTION(SendUp, const std::string& _event) {
  for (Ref<GameObject> above = Object()->Parent(); above; above = above->Parent())
    for (const Ref<Machine>& machine : above->GetAll<Machine>()) CoreLogic::BroadcastEventToTarget(machine, Id(_event));
}

// Finishes when all machines that took the event are in this state.
STAYING_ACTION(VXE_CoreLogic_EventSendAndWait, OwnerObject targetObject, const std::string& eventName,
               const std::string& WaitStateName) {
  const auto send = [](Ref<VXE_CoreLogic_EventSendAndWait> me, Id event, Id state, Ref<GameObject> below) -> Task {
    co_await CoreLogic::BroadcastEventFinishWaitLessThanGameObject(event, state, below);
    me->Finish();
  };
  StartTask(send(this, Id(eventName), Id(WaitStateName), *targetObject));
}

// Run the tasks that a scene has registered for one of its phases.
template <class Phase> static void Invoke(const OwnerObject& object) {
  if (const Ref<Phase> phase = object.Get<Phase>()) phase->Invoke();
}
ACTION(VXE_OnActiveBegin, OwnerObject actions) { Invoke<VXE_OnActiveBeginActions>(actions); }
ACTION(VXE_OnActiveEnd, OwnerObject actions) { Invoke<VXE_OnActiveEndActions>(actions); }
ACTION(VXE_OnActivated, OwnerObject actions) { Invoke<VXE_OnActivatedActions>(actions); }
ACTION(VXE_OnDeactiveBegin, OwnerObject actions) { Invoke<VXE_OnDeactiveBeginActions>(actions); }
ACTION(VXE_OnDeactiveEnd, OwnerObject actions) { Invoke<VXE_OnDeactiveEndActions>(actions); }

// Without a position or a rotation the copy keeps that of the template.
ACTION(VXE_InstantiateObject, Ref<GameObject> targetGameObject, OwnerObject parentTransform,
       std::optional<vec3> position, std::optional<vec3> rotation, Ref<GameObject>& storeObject) {
  storeObject = Copy(targetGameObject, *parentTransform);
  if (position) storeObject->localPosition = *position;
  if (rotation) storeObject->SetLocalAngles(*rotation);
}

// A loop: sends its event for each pass, whose states lead back to this action. Finishes after the last pass.
class VXE_Loop : public Action {
  FIELDS_OF(VXE_Loop, Action, loopCount, loopEvent, loopIndex, isBreak)
  In<int> loopCount;
  EventName loopEvent;
  Out<int> loopIndex;
  InOut<bool> isBreak;  // a pass sets it to end the loop
  int index_ = -1;

  After OnEnter() override {
    if (index_ < 0) loopIndex = -1;
    if (!*isBreak) {
      loopIndex = ++index_;
      if (index_ < *loopCount) {
        Send(loopEvent);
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
