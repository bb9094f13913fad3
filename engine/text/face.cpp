#include "engine/text/face.h"

#include <algorithm>
#include <cmath>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H
#include FT_TRUETYPE_TAGS_H

#include "engine/log.h"
#include "engine/text/kerning.h"

namespace engine {
static FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) Fail("the font library does not start");
    return made;
  }();
  return library;
}

std::unique_ptr<Face> Face::Open(const std::string& path, int number) try {
  auto file = std::make_unique<MappedFile>(path);
  const FT_Open_Args how{.flags = FT_OPEN_MEMORY,
                         .memory_base = reinterpret_cast<const FT_Byte*>(file->bytes.data()),
                         .memory_size = FT_Long(file->bytes.size())};
  FT_Face font = nullptr;
  if (FT_Open_Face(Library(), &how, number, &font)) Fail(Format("it is no font, or has no face {0}", number));
  std::unique_ptr<Face> face(new Face(font, std::move(file)));
  if (!FT_IS_SCALABLE(font)) Fail("it has no outlines");
  return face;
} catch (...) {
  LogException(path);
  return nullptr;
}

Face::Face(FT_Face font, std::unique_ptr<MappedFile> file) : file_(std::move(file)), font_(font) {
  FT_ULong size = 0;
  if (FT_Load_Sfnt_Table(font_, TTAG_GPOS, 0, nullptr, &size)) return;
  kerning_.resize(size);
  if (FT_Load_Sfnt_Table(font_, TTAG_GPOS, 0, kerning_.data(), &size)) kerning_.clear();
}
Face::~Face() { FT_Done_Face(font_); }

uint32_t Face::Find(char32_t c) const { return FT_Get_Char_Index(font_, c); }
float Face::Advance(uint32_t glyph) const {
  FT_Fixed advance = 0;
  return FT_Get_Advance(font_, glyph, FT_LOAD_NO_SCALE, &advance) ? 0 : float(advance) / float(font_->units_per_EM);
}
float Face::Kerning(uint32_t left, uint32_t right) const {
  return float(FindKerning(kerning_, left, right)) / float(font_->units_per_EM);
}

Coverage Face::Draw(uint32_t glyph, float pixels, bool isHinted, float shift) const {
  Coverage drawn;
  const int32_t flags = FT_LOAD_NO_BITMAP | (isHinted ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING);
  if (FT_Set_Char_Size(font_, 0, FT_F26Dot6(std::lround(pixels * 64)), 0, 0) || FT_Load_Glyph(font_, glyph, flags))
    return drawn;
  FT_Outline_Translate(&font_->glyph->outline, FT_Pos(std::lround(shift * 64)), 0);
  if (FT_Render_Glyph(font_->glyph, FT_RENDER_MODE_NORMAL)) return drawn;
  const FT_Bitmap& picture = font_->glyph->bitmap;
  drawn.left = font_->glyph->bitmap_left;
  drawn.top = font_->glyph->bitmap_top;
  drawn.width = int(picture.width);
  drawn.height = int(picture.rows);
  for (unsigned row = 0; row < picture.rows; ++row) {
    const uint8_t* from = picture.buffer + int(row) * picture.pitch;
    drawn.pixels.insert(drawn.pixels.end(), from, from + picture.width);
  }
  return drawn;
}

Coverage DrawBox(float advance, float pixels) {
  const int width = std::max(3, int(advance * pixels * 0.8f)), height = std::max(3, int(pixels * 0.8f));
  const int line = std::max(1, int(pixels / 16));
  Coverage box{int(advance * pixels * 0.1f), int(pixels * 0.76f), width, height, {}};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      box.pixels.push_back(x < line || y < line || x >= width - line || y >= height - line ? 255 : 0);
  return box;
}
}  // namespace engine
