// How much nearer two signs stand than others, out of a font's table "GPOS".
#pragma once

#include <cstdint>
#include <span>

namespace engine {
int FindKerning(std::span<const uint8_t> table, uint32_t left, uint32_t right);  // in the font's own units
}  // namespace engine
