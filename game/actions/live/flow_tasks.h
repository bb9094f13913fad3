// Steps that the course of a live can have before and after its song. Each ends by itself:
//
//   co_await FlowTasks::StartTitle(titles, 1);
//   co_await FlowTasks::FadeLight();
#pragma once

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live::InGame::FlowTasks {
Task FadeLight(bool isReset = false);  // darkens the stage in a second; a reset gives it full light at once
// Shows one of the pictures below `titles`, "Title2" for 1 and "Title3" for 2, and hides it again.
Task StartTitle(Ref<GameObject> titles, int titleIndex);
Task PausingFirst(std::string motionName);  // the dancers stand still in the first pose of this dance
Task Trace();                               // only writes a line into the log
}  // namespace Live::InGame::FlowTasks
