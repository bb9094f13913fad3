// The parts of World::Step that only this module knows.
#pragma once

namespace engine {
void WatchMemory();  // whether the program takes too much of it
void DrawWorld();    // only when the frame will be seen
}  // namespace engine
