// Figures about the running program, for the tools of developers.
#pragma once

#include <cstdint>

#include "engine/event.h"

namespace engine {
struct Costs {
  int64_t pictures = 0;                        // drawn since the start of the program
  int drawCalls = 0, triangles = 0;            // in the last picture
  float worldSeconds = 0, drawingSeconds = 0;  // of the last frame, without waiting for the graphics processor
};
extern const Costs& LastCosts;

// The steady clock, in seconds, for measuring. Everything else follows Now.
double SteadyTime();
extern Event<> DeveloperKeyPressed;  // F12
bool GlHas(const char* extension);   // of OpenGL, like "GL_EXT_texture_compression_s3tc"
}  // namespace engine
