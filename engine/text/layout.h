// Calculates the lines of a text and the positions of its characters, in canvas units.
#pragma once

#include "engine/text/fonts.h"
#include "engine/text_style.h"

namespace engine {
struct TextSettings {
  std::string_view text;
  bool isPlain = false;
  Id font, language;
  float size = 24, smallest = 0, lineHeight = 1.45f, spacing = 0;
  bool wraps = false;
  uint32_t effects = 0;  // a bit for each TextEffects::Effect
  int fonts = 0;
  bool isKerned = true;
  float paragraphSpacing = 0;
  bool isBalanced = false;  // lines of similar length, for centered text
  bool operator==(const TextSettings&) const = default;
};

constexpr bool Has(uint32_t effects, TextEffects::Effect effect) { return effects >> effect & 1; }

struct TextLayout {
  struct Character {
    char32_t code = 0;
    uint32_t begin = 0;  // its byte position in the text
    FontGlyph font;
    float size = 0, advance = 0, x = 0;  // x: from the beginning of the line
    uint32_t color = 0;                  // from a tag; 0: the color of the text
    bool mayBegin = false;               // whether a line may begin with it
    bool beginsWord = false;             // whether it better does; known when a line needs it
  };
  struct Line {
    size_t begin = 0, end = 0;  // a range of `characters`, without the line break
    float width = 0, height = 0;
    float baseline = 0;  // distance from the top of the text
  };
  std::vector<Character> characters;
  std::vector<Line> lines;
  vec2 size{0};
  // Below 1 if the text had to shrink. The sizes and positions of `characters` are to be multiplied by it.
  float scale = 1;

  explicit TextLayout(const TextSettings& settings);
  bool IsFor(const TextSettings& settings) const { return settings_ == settings; }
  uint32_t Effects() const { return settings_.effects; }
  bool HasLimits() const { return settings_.wraps || settings_.smallest > 0; }
  // Breaks the text into lines. Fill and Wanted are free when they are called again with the same argument.
  void Fill(const vec2& room);
  vec2 Wanted(float width);  // the size without shrinking
  // The beginning of a line on its baseline, if the text is aligned in `area`. `shares` goes from 0, 0 at the upper
  // left to 1, 1 at the lower right.
  vec2 Begin(const Line& line, const Rect& area, vec2 shares) const;

 private:
  enum class Ends { AfterWords, Anywhere };
  void Read();
  void Break(float width, Ends ends = Ends::AfterWords);
  bool BreakToFit(const vec2& room);  // within words only if the text has no room otherwise
  size_t LastWord(size_t begin, size_t end, float from);
  size_t LastPause(size_t begin, size_t end, float from, float most) const;
  void Shrink(const vec2& room);
  void Balance(float width);

  std::string text_;
  TextSettings settings_;
  vec2 room_{-1}, wanted_{0};
  float wantedFor_ = -1;
  bool knowsWords_ = false, hasPartedWord_ = false;
};
}  // namespace engine
