// A window that shows a picture from memory, without OpenGL of its own. A driver in software sends every picture as a
// whole to the window system, through a socket. This sends only what has changed, in shared memory.
#pragma once

#include <span>

#include "engine/maths.h"

struct SDL_Window;

namespace engine::PlainWindow {
bool CanShow(SDL_Window* window);  // false: the window system does not take pictures like these
// Copies these places from the current framebuffer to the window, and returns the size that the next picture must have.
vec2 Show(SDL_Window* window, const vec2& size, std::span<const Rect> places);
// How much each of these places differed from what it replaced, where it did most: the share of different pixels in a
// small square.
std::span<const float> Differences();
}  // namespace engine::PlainWindow
