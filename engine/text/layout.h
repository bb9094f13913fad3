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
  vec2 size{0};
  float scale = 1;  // how far it shrank; the signs are not yet scaled by it

  explicit TextLayout(const TextLook& look);
  bool IsFor(const TextLook& look) const { return look_ == look; }
  bool HasLimits() const { return look_.wraps || look_.smallest > 0; }
  // Makes the lines. Both cost nothing when they are called again with the same.
  void Fill(const vec2& room);
  vec2 Wanted(float width);  // not shrunk
  // Where a line begins, on its baseline, when the text stands in `area`. Both shares go from left and top, 0, to 1.
  vec2 Begin(const Line& line, const Rect& area, vec2 shares) const;

 private:
  void Read();
  void Break(float width);
  void Shrink(const vec2& room);

  std::string text_;
  TextLook look_;
  vec2 room_{-1}, wanted_{0};
  float wantedFor_ = -1;
};
}  // namespace engine
