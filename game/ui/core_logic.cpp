/*
 * Sends events to state machines and keeps those that accepted them, so that the tasks wait for
 * these alone. The waiting is done by checking the machines' current state until it matches or the
 * machine is gone.
 */
#include "game/ui/core_logic.h"

#include <algorithm>

#include "game/ui/popup/popup_manager.h"

namespace VX::CoreLogic {
static constexpr double kPatience = 10;  // seconds until a wait is logged

Machines BroadcastEvent(Id event) { return Machine::Broadcast(event); }
bool BroadcastEventToTarget(const Ref<Machine>& machine, Id event) {
  return machine && machine->HasGlobal(event) && machine->Send(event);
}
Machines BroadcastEventSend(const Machines& machines, Id event) {
  Machines receivers;
  for (const Ref<Machine>& machine : machines)
    if (BroadcastEventToTarget(machine, event)) receivers.push_back(machine);
  return receivers;
}
Machines BroadcastEventLessThanGameObject(Id event, const Ref<GameObject>& object) {
  return BroadcastEventSend(object->GetAllBelow<Machine>(), event);
}
Machines BroadcastEventLessThanScene(Id event, const Ref<Scene>& scene) {
  // All machines are collected before the first event is sent, so what the receivers do cannot
  // disturb the walk through the scene.
  Machines machines;
  for (const Ref<GameObject>& root : scene->Roots())
    for (const Ref<Machine>& machine : root->GetAllBelow<Machine>()) machines.push_back(machine);
  return BroadcastEventSend(machines, event);
}

// The parameters are values because a coroutine keeps its own copies across waits, where
// references could dangle.
Task FinishCheckFSM(Machines machines, Id state) {
  for (const Ref<Machine>& machine : machines) {
    // Each machine gets its own 10 seconds before the first warning; later ones follow 60 seconds
    // apart. A popup suppresses the warning, but the time still moves on.
    double complainAt = Now.time + kPatience;
    co_await Until([&] {
      if (!machine || machine->State() == state) return true;
      if (Now.time > complainAt) {
        if (!VX_UI_PopupManager::IsAnyShown())  // the player takes all the time he wants for a popup
          LogWarning("{0} is in the state {1}, and \"{2}\" is waited for", machine->Object()->name,
                     machine->State().Text(), state.Text());
        complainAt = Now.time + 6 * kPatience;
      }
      return false;
    });
  }
}

Task BroadcastEventFinishWait(Id event, Id state) { co_await FinishCheckFSM(BroadcastEvent(event), state); }
Task BroadcastEventFinishWaitToTarget(Ref<Machine> machine, Id event, Id state) {
  // An empty state means that there is nothing to wait for.
  if (BroadcastEventToTarget(machine, event) && state) co_await FinishCheckFSM({machine}, state);
}
Task BroadcastEventFinishWaitLessThanGameObject(Id event, Id state, Ref<GameObject> object) {
  co_await FinishCheckFSM(BroadcastEventLessThanGameObject(event, object), state);
}
Task BroadcastEventFinishWaitLessThanScene(Id event, Id state, Ref<Scene> scene) {
  co_await FinishCheckFSM(BroadcastEventLessThanScene(event, scene), state);
}
Task AnyFinishCheckFSM(Ref<Machine> machine, std::vector<FsmCheckState> states) {
  co_await Until([&] {
    // A destroyed machine ends the wait without a callback.
    if (!machine) return true;
    const auto reached = std::ranges::find(states, machine->State(), &FsmCheckState::checkStateName);
    if (reached == states.end()) return false;
    if (reached->callback) reached->callback();
    return true;
  });
}
Task BroadcastEventAnyFinishWait(Ref<Machine> machine, Id event, std::vector<FsmCheckState> states) {
  // With no states to reach, the wait could end only with the machine's destruction, so it is not
  // begun.
  if (BroadcastEventToTarget(machine, event) && !states.empty()) co_await AnyFinishCheckFSM(machine, std::move(states));
}
}  // namespace VX::CoreLogic
