// A font as its file draws it. Lengths are shares of the font's size.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct FT_FaceRec_;

namespace engine {
// The normal picture of a sign: how much of each pixel it covers, rows from the top.
struct Coverage {
  int left = 0, top = 0;  // of its upper left corner, from the sign's origin; up is positive
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;
};

class Face {
 public:
  // The file is mapped, not read. None, with a log line, when it is no font.
  static std::unique_ptr<Face> Open(const std::string& path, int number);
  ~Face();

  uint32_t Find(char32_t sign) const;  // 0: it has none
  float Advance(uint32_t glyph) const;
  float Kerning(uint32_t left, uint32_t right) const;  // added between the two
  // Hinted: strokes keep to whole pixels upwards, as small text needs it. `shift` is a part of a pixel to the right.
  Coverage Draw(uint32_t glyph, float pixels, bool isHinted, float shift = 0) const;

 private:
  explicit Face(FT_FaceRec_* font);
  FT_FaceRec_* font_;
  std::vector<uint8_t> kerning_;  // the table "GPOS"
};

// What stands for a sign when there is no font at all: an empty box.
Coverage DrawBox(float advance, float pixels);
}  // namespace engine
