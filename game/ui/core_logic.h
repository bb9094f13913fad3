// Sends events from code to the state machines of the screens, and waits until the receivers have entered a state that
// means that they have finished.
//
//   co_await CoreLogic::BroadcastEventFinishWait("LIVE/Home/Refresh", "Finish Refresh");
//
// Only machines on active objects receive an event, and only if they have a global transition for it. Other machines
// are not waited for.
#pragma once

#include "engine/machine.h"
#include "engine/world.h"
#include "game/framework/words.h"

namespace VX::CoreLogic {
using Machines = std::vector<Ref<Machine>>;

// These send an event and return its receivers.
Machines BroadcastEvent(Id event);
bool BroadcastEventToTarget(const Ref<Machine>& machine, Id event);
Machines BroadcastEventSend(const Machines& machines, Id event);
// To machines on the object and below it.
Machines BroadcastEventLessThanGameObject(Id event, const Ref<GameObject>& object);
Machines BroadcastEventLessThanScene(Id event, const Ref<Scene>& scene);

// Waits until each machine, one after the other, has been in the state. Destroyed machines are skipped.
Task FinishCheckFSM(Machines machines, Id state);

// These tasks send the event in their first step.
Task BroadcastEventFinishWait(Id event, Id state);
Task BroadcastEventFinishWaitToTarget(Ref<Machine> machine, Id event, Id state);
Task BroadcastEventFinishWaitLessThanGameObject(Id event, Id state, Ref<GameObject> object);
Task BroadcastEventFinishWaitLessThanScene(Id event, Id state, Ref<Scene> scene);

// Waits for several states and calls the callback of the first one that the machine enters.
struct FsmCheckState {
  Id checkStateName;
  std::function<void()> callback;
};
Task AnyFinishCheckFSM(Ref<Machine> machine, std::vector<FsmCheckState> states);
Task BroadcastEventAnyFinishWait(Ref<Machine> machine, Id event, std::vector<FsmCheckState> states);
}  // namespace VX::CoreLogic
