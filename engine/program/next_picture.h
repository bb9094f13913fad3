// Decides which frames a window shows.
#pragma once

#include <cstdint>

namespace engine::NextPicture {
// How many frames the program waits for and then makes in a row: more than one while nothing happens.
int FramesAtOnce();
bool IsDue(int64_t frame);   // whether this frame, the last one in a row, is to be drawn
void Drawn(double seconds);  // after each drawn frame: the work that it and those before it in the row took
}  // namespace engine::NextPicture
