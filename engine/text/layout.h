// Where the signs of a text stand. All is counted in the units of its size; how large that is on the screen changes
// nothing here.
#pragma once

#include "engine/text/fonts.h"

namespace engine {
struct TextLook {
  std::string_view text;
  bool isPlain = false;
  Id font, language;
  float size = 24, smallest = 0, lineHeight = 1.45f, spacing = 0;
  bool wraps = false;
  vec2 room{0};  // counts where it wraps or shrinks
  int fonts = 0;
  bool operator==(const TextLook&) const = default;
};

struct TextLayout {
  struct Sign {
    char32_t code = 0;
    uint32_t begin = 0;  // in the text
    FontSign font;
    float size = 0, advance = 0, x = 0;  // from the beginning of its line
    uint32_t color = 0;                  // without its tag's color: 0
    bool mayBegin = false;               // a line
  };
  struct Line {
    size_t begin = 0, end = 0;  // of its signs, the line break left out
    float width = 0, height = 0;
    float baseline = 0;  // down from the upper edge of the text
  };
  std::vector<Sign> signs;
  std::vector<Line> lines;
  vec2 wanted{0};  // before it shrank
  vec2 size{0};
  float scale = 1;  // how far it shrank; the signs are not yet scaled by it

  explicit TextLayout(const TextLook& look);
  bool IsFor(const TextLook& look) const { return look_ == look; }
  // A place between two signs, counted in signs; from the beginning of its line, and which line that is.
  vec2 CaretPlace(size_t sign, size_t& line) const;

 private:
  void Read();
  void Put(float width);
  void Shrink();

  std::string text_;
  TextLook look_;
};
}  // namespace engine
