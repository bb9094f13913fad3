// For files that must not be lost, on which no frame should wait.
#pragma once

#include <functional>

namespace engine {
// Runs `work` on another thread, after all that was given before. The end of the program waits for it.
void WriteLater(std::function<void()> work);
void AwaitWrites();
}  // namespace engine
