// The screen as a picture file.
#pragma once

#include <string>

#include "engine/task.h"
#include "game/framework/words.h"

namespace VX::ScreenCapture {
// Saves the screen under this name among the saved files. The task ends when the file exists, or after a failure, which
// is logged.
Task Exec(std::string fileName);
}  // namespace VX::ScreenCapture
