// A window that shows pictures from memory, without OpenGL of its own. A driver would send each of them as a whole
// through a socket. This sends only what has changed, in shared memory.
#pragma once

#include <vector>

#include "engine/maths.h"

struct SDL_Window;

namespace engine::PlainWindow {
bool CanShow(SDL_Window* window);  // false: the window system does not take pictures like these
// Copies these parts of the current framebuffer to the window, and returns the size that the next picture must have.
vec2 Show(SDL_Window* window, const vec2& size, const std::vector<Rect>& changes);
}  // namespace engine::PlainWindow
