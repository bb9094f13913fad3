// A font file. All lengths are relative to the font size.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/io/mapped_file.h"

struct FT_FaceRec_;

namespace engine {
// An antialiased bitmap of a glyph, with the upper row first.
struct Coverage {
  int left = 0, top = 0;  // the upper left corner relative to the glyph's origin; up is positive
  int width = 0, height = 0;
  std::vector<uint8_t> pixels;
};

class Face {
 public:
  // An invalid file is logged and results in null.
  static std::unique_ptr<Face> Open(const std::string& path, int number);
  ~Face();

  uint32_t Find(char32_t c) const;  // the number of the glyph; 0: the font has none for this character
  float Advance(uint32_t glyph) const;
  float Kerning(uint32_t left, uint32_t right) const;
  // Hinting aligns horizontal strokes to whole pixels, which makes small text sharper. `shift` moves the glyph to the
  // right by a fraction of a pixel.
  Coverage Draw(uint32_t glyph, float pixels, bool isHinted, float shift = 0) const;

 private:
  Face(FT_FaceRec_* font, std::unique_ptr<MappedFile> file);
  std::unique_ptr<MappedFile> file_;
  FT_FaceRec_* font_;
  std::vector<uint8_t> kerning_;  // the font's "GPOS" table
};

// An empty box, for characters that no font contains.
Coverage DrawBox(float advance, float pixels);
}  // namespace engine
