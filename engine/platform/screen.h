// The window with its OpenGL ES 3.0 context. Headless programs and tests draw into a picture in memory instead.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/maths.h"

struct SDL_Window;

namespace engine::Screen {
struct Kind {
  bool hasWindow = false;
  std::string title;
  Color borderColor = kBlack;  // see Program::Plan
  int width = 1280, height = 720;
  vec4 border{0};  // pixels outside of the safe area, because of a notch or round corners: left, bottom, right, top
};
// A process has a single screen until its end, so a second call only changes the size. Throws an exception with one
// sentence if the system has no display or no OpenGL ES 3.0.
void Open(const Kind& kind = {});
bool IsOpen();
void Resize(int width, int height);  // not for windows with OpenGL, which have their own size

void ToggleFullScreen();

vec2 Size();  // in pixels; 1280 x 720 before the screen is opened
Rect SafeArea();
Color BorderColor();
float Dpi();             // pixels per inch; 160 if the system does not know
uint32_t Framebuffer();  // for glBindFramebuffer; has 24 bits of depth and 8 bits of stencil
// What is drawn since the last Show; none: everything. The rectangles are whole pixels and do not overlap.
extern std::optional<std::vector<Rect>> changes;
// Counts up when the window has lost its picture, so that the same one has to be drawn again.
extern int losses;
// Shows the finished frame. Waits for the display and for the graphics processor to finish the previous frame, and
// calls `meanwhile` repeatedly during that time.
void Show(void (*meanwhile)() = nullptr);
bool IsCopied();  // there is no graphics processor, and the window gets copies of what has changed
void* GlFunction(const char* name);

SDL_Window* Window();  // null: only a picture in memory
}  // namespace engine::Screen
