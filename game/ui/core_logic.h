// How code speaks with the state machines that run the screens: it sends an event, and waits until those that take it
// rest in the state in which they say that they are done.
//
//   co_await CoreLogic::BroadcastEventFinishWait("LIVE/Home/Refresh", "Finish Refresh");
//
// Only machines on active objects take part, and only those in which the event leads on from every state. Nobody is
// waited for who does not.
#pragma once

#include "engine/machine.h"
#include "engine/world.h"
#include "game/framework/words.h"

namespace VX::CoreLogic {
using Machines = std::vector<Ref<Machine>>;

// These send, and return who has taken the event.
Machines BroadcastEvent(Id event);
bool BroadcastEventToTarget(const Ref<Machine>& machine, Id event);
Machines BroadcastEvnetLessThanGameObject(Id event, const Ref<GameObject>& object);  // on it and below
Machines BroadcastEvnetLessThanScene(Id event, const Ref<Scene>& scene);

// Until each of them, one after the other, has been found in the state. One that ends is not waited for.
Task FinishCheckFSM(Machines machines, Id state);

// These send with their first step.
Task BroadcastEventFinishWait(Id event, Id state);
Task BroadcastEventFinishWaitToTarget(Ref<Machine> machine, Id event, Id state);
Task BroadcastEvnetFinishWaitLessThanGameObject(Id event, Id state, Ref<GameObject> object);
Task BroadcastEvnetFinishWaitLessThanScene(Id event, Id state, Ref<Scene> scene);

// The first of several states that is reached has its callback called.
struct FsmCheckState {
  Id checkStateName;
  std::function<void()> callback;
};
Task BroadcastEventAnyFinishWait(Ref<Machine> machine, Id event, std::vector<FsmCheckState> states);
}  // namespace VX::CoreLogic
