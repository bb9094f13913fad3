#pragma once

#include <cstdio>

namespace engine {
void TakeShots();                   // reads the finished frame for SaveScreen
bool WriteScreen(std::FILE* film);  // the last frame, as rows of RGBA from the lowest one
}  // namespace engine
