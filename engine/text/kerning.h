// Reads the kerning of two glyphs from a font's "GPOS" table.
#pragma once

#include <cstdint>
#include <span>

namespace engine {
int FindKerning(std::span<const uint8_t> table, uint32_t left, uint32_t right);  // in the font's own units
}  // namespace engine
