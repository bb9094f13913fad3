// Sets up the managers of the game: at the start of the program, and anew at each return to the title, where only a few
// of them stay.
#pragma once

#include "engine/task.h"

namespace Live::ProjectInitializer {
void Initialize();
engine::Task Resetask();
}  // namespace Live::ProjectInitializer
