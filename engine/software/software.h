// Machines without a graphics processor: what the engine does otherwise there.
#pragma once

#include <string>
#include <vector>

#include "engine/render/shader.h"

struct SDL_Window;

namespace engine::Software {
void PrepareDriver();  // before the first OpenGL context
bool Draws();          // whether the driver of the current context has no graphics processor

// A window that shows pictures from memory, without OpenGL of its own. A driver would send each of them as a whole
// through a socket. This sends only what has changed, in shared memory.
bool CanShow(SDL_Window* window);  // false: the window system does not take pictures like these
// Copies the current framebuffer to the window, and returns the size that the next picture must have.
vec2 Show(SDL_Window* window, const vec2& size);
// Most of what moves in a menu at rest are a few small things on a canvas. From now on, only the rectangles around them
// are drawn again.
void DrawOnlyChanges();
// What has been drawn since the last call, in whole pixels of the screen. The rectangles do not overlap.
std::vector<Rect> TakeChanges(const vec2& size);

// Such a driver gathers a uniform value from memory again for each pixel, which can take a third of the time. So the
// vertex shader passes on what the fragment shader reads.
void PassValues(const Shader::Source& text, const Shader::Pass& pass, std::string& vertex, std::string& fragment);
}  // namespace engine::Software
