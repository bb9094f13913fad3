// Tells the server that a story was read. It counts when the server has answered. If the connection is away for so long
// that the player gives up, he comes to the title; the device remembers the story and reports it at home.
#pragma once

#include <functional>
#include <vector>

#include "engine/task.h"

namespace Live {
using namespace engine;

// The present story. `done` is called when the server has answered, or need not be asked. What the story has earned
// is in its ScriptParam then.
Task ReportReading(std::vector<int> readTipsIdList, std::function<void()> done);
Task ReportForgottenReadings();
}  // namespace Live
