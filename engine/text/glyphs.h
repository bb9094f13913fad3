// The glyph cache: a few large textures with the distance fields of all glyphs in use.
#pragma once

#include "engine/material.h"
#include "engine/text/fonts.h"

namespace engine {
struct Glyph {
  uint32_t page = 0;  // 0: the glyph is empty, like a space
  int x = 0, y = 0, width = 0, height = 0;
  int left = 0, top = 0;  // the upper left corner relative to the glyph's origin; up is positive
  float size = 0;         // the font size at which it was drawn, in pixels
  int spread = 1;
};

namespace Glyphs {
inline constexpr int kWide = 1024, kHigh = 1024;  // pixels of a page
inline constexpr size_t kMostPages = 12;          // more only if a screen needs them
// Text up to this size in screen pixels has a field for each size, which makes it sharper. All larger sizes share a
// field.
inline constexpr float kExactUpTo = 24;

const Glyph& Exact(const FontGlyph& character, float pixels, float shift, bool hasEdge);  // shift: see Face::Draw
const Glyph& Shared(const FontGlyph& character, bool isTitle, bool hasEdge);
Ref<Texture> Page(uint32_t page);
void Send();         // uploads new glyphs, before the first draw call of a frame
void LeaveUnseen();  // the next frame keeps only glyphs that it shows
}  // namespace Glyphs
}  // namespace engine
