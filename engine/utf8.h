// Reading UTF-8, and the case of ASCII letters.
#pragma once

#include <cstdint>
#include <string_view>

namespace engine {
constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";  // some editors write it at the beginning of a file

// Returns the character at `at` and moves `at` behind it. An invalid byte results in U+FFFD.
inline char32_t NextCharacter(std::string_view text, size_t& at) {
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
  const uint32_t first = byte(at);
  const size_t begin = at++;
  if (first < 0x80) return first;
  const size_t more = first >= 0xf0 && first < 0xf5   ? 3
                      : first >= 0xe0 && first < 0xf0 ? 2
                                                      : first >= 0xc2 && first < 0xe0;
  char32_t character = first & (0x3fu >> more);
  for (size_t i = 1; i <= more; ++i) {
    if ((byte(begin + i) & 0xc0) != 0x80) return 0xfffd;
    character = character << 6 | (byte(begin + i) & 0x3f);
  }
  static constexpr char32_t least[] = {0x110000, 0x80, 0x800, 0x10000};
  if (character < least[more] || character > 0x10ffff || (character >= 0xd800 && character < 0xe000)) return 0xfffd;
  at = begin + more + 1;
  return character;
}

// The small letter for a capital one of ASCII. All other bytes stay.
constexpr char ToLower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

// Control characters, variation selectors, joiners and direction marks. Texts are drawn without them.
constexpr bool IsUnseen(char32_t s) {
  return (s < 0x20 && s != '\n') || s == 0x7f || (s >= 0x80 && s < 0xa0) || s == 0xad || (s >= 0x200b && s <= 0x200f) ||
         (s >= 0x202a && s <= 0x202e) || (s >= 0x2060 && s <= 0x206f) || (s >= 0xfe00 && s <= 0xfe0f) || s == 0xfeff ||
         (s >= 0xe0000 && s <= 0xe0fff);
}
}  // namespace engine
