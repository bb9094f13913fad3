// The fields of all signs that texts show, drawn when they are first asked for and kept in a few large textures.
#pragma once

#include "engine/material.h"
#include "engine/text/fonts.h"

namespace engine {
struct Glyph {
  uint32_t page = 0;  // 0: there is nothing to be seen
  int x = 0, y = 0, width = 0, height = 0;
  int left = 0, top = 0;  // of its upper left corner, from the sign's origin; up is positive
  float size = 0;         // of the font, in the field's pixels
  int spread = 1;
};

namespace Glyphs {
inline constexpr int kPage = 2048;
inline constexpr float kExactUpTo =
    24;  // pixels on the screen; above, all sizes share one field or, of titles, a finer one

const Glyph& Exact(const FontSign& sign, float pixels, float shift, bool hasEdge);  // shift: right of a whole pixel
const Glyph& Shared(const FontSign& sign, bool isTitle, bool hasEdge);
Ref<Texture> Page(uint32_t page);
}  // namespace Glyphs
}  // namespace engine
