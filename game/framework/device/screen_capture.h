// The screen as a picture file.
#pragma once

#include <string>

#include "engine/task.h"
#include "game/framework/words.h"

namespace VX::ScreenCapture {
// Ends when the file of this name lies among the saved ones. When that cannot be, it logs why and ends without it.
Task Exec(std::string fileName);
}  // namespace VX::ScreenCapture
