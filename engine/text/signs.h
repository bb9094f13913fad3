// Invisible characters.
#pragma once

#include "engine/utf8.h"

namespace engine {
// Control characters, variation selectors, joiners and direction marks.
constexpr bool IsUnseen(char32_t s) {
  return (s < 0x20 && s != '\n') || s == 0x7f || (s >= 0x80 && s < 0xa0) || s == 0xad || (s >= 0x200b && s <= 0x200f) ||
         (s >= 0x202a && s <= 0x202e) || (s >= 0x2060 && s <= 0x206f) || (s >= 0xfe00 && s <= 0xfe0f) || s == 0xfeff ||
         (s >= 0xe0000 && s <= 0xe0fff);
}
}  // namespace engine
