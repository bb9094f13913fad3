// Filters that grade the final picture. Each is a matrix for the column (r, g, b, 1), so they can be multiplied: the
// rightmost filter acts first. With 0, or with a clear color, a filter changes nothing.
#pragma once

#include "engine/maths.h"

namespace Live::ColorCorrection {
engine::mat4 Add(const engine::Color& color);    // as strong as its alpha
engine::mat4 Blend(const engine::Color& color);  // towards the color, by its alpha
engine::mat4 Brightness(float steps);            // of 255, which is from black to white
engine::mat4 Contrast(float steps);              // of 255; -255 halves it, 127.5 doubles it
engine::mat4 Monochrome(float share);
engine::mat4 Sepia(float share);
}  // namespace Live::ColorCorrection
