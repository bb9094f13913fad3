// What is drawn on, with its OpenGL ES 3.0 context: a window, or a picture in memory that stands in for it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/maths.h"

struct SDL_Window;

namespace engine::Screen {
struct Kind {
  bool hasWindow = false;
  std::string title;
  int width = 1280, height = 720;
  vec4 border{0};  // pixels that a notch or round corners cover: left, bottom, right, top
};
// The process has one screen and keeps it to its end, tests too: a second call changes nothing but the size. Throws one
// sentence when there is no window or no context to be had.
void Open(const Kind& kind = {});
bool IsOpen();
void Resize(int width, int height);  // of a picture in memory; a window is resized by its user

vec2 Size();  // pixels; 1280 x 720 until it is opened
Rect SafeArea();
float Dpi();             // pixels to an inch, as far as the system knows
uint32_t Framebuffer();  // what glBindFramebuffer takes; with 24 bits of depth and 8 of stencil
// The finished frame; waits for the display, and at most for the frame before it. `meanwhile` is called again and again
// until that is over.
void Show(void (*meanwhile)() = nullptr);
void* GlFunction(const char* name);
bool DrawsInSoftware();  // there is no graphics processor

SDL_Window* Window();  // none: a picture in memory
}  // namespace engine::Screen
