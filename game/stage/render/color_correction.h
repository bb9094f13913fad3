// Filters that grade the final picture. Each is a matrix for the column (r, g, b, 1), so they can be multiplied: the
// rightmost filter acts first. With 0, or with a clear color, a filter changes nothing. `rate` weakens it.
#pragma once

#include "engine/maths.h"

namespace Live::ColorCorrection {
engine::mat4 Add(const engine::Color& color, float rate = 1);    // as strong as its alpha
engine::mat4 Blend(const engine::Color& color, float rate = 1);  // towards the color, by its alpha
engine::mat4 Brightness(float steps, float rate = 1);            // of 255, which is from black to white
engine::mat4 Contrast(float steps, float rate = 1);              // of 255; -255 halves it, 127.5 doubles it
engine::mat4 Monochrome(float share, float rate = 1);
engine::mat4 Sepia(float share, float rate = 1);
}  // namespace Live::ColorCorrection
