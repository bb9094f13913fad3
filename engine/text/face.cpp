#include "engine/text/face.h"

#include <fcntl.h>
#include <unistd.h>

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

// The library would map the whole file. Glyphs lie far from each other in it, so that the few of a screen would hold
// megabytes.
static std::shared_ptr<FT_StreamRec> OpenFile(const std::string& path) {
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return nullptr;
  auto stream = std::make_shared<FT_StreamRec>();
  stream->size = FT_ULong(std::max<off_t>(::lseek(file, 0, SEEK_END), 0));
  stream->descriptor.value = file;
  stream->read = [](FT_Stream from, FT_ULong at, uint8_t* to, FT_ULong count) -> FT_ULong {
    if (!count) return at > from->size;  // only a search for this place
    return FT_ULong(std::max<ssize_t>(::pread(int(from->descriptor.value), to, count, off_t(at)), 0));
  };
  stream->close = [](FT_Stream from) { ::close(int(from->descriptor.value)); };
  return stream;
}

std::unique_ptr<Face> Face::Open(const std::string& path, int number) {
  FT_Face font = nullptr;
  const std::shared_ptr<FT_StreamRec> file = OpenFile(path);
  const FT_Open_Args how{.flags = FT_OPEN_STREAM, .stream = file.get()};
  if (!file || FT_Open_Face(Library(), &how, number, &font)) {
    LogError("{0} is no font, or has no face {1}", path, number);
    return nullptr;
  }
  if (FT_IS_SCALABLE(font)) return std::unique_ptr<Face>(new Face(font, file));
  LogError("{0} has no outlines", path);
  FT_Done_Face(font);
  return nullptr;
}

Face::Face(FT_Face font, std::shared_ptr<FT_StreamRec> file) : file_(std::move(file)), font_(font) {
  FT_ULong size = 0;
  if (FT_Load_Sfnt_Table(font_, TTAG_GPOS, 0, nullptr, &size)) return;
  kerning_.resize(size);
  if (FT_Load_Sfnt_Table(font_, TTAG_GPOS, 0, kerning_.data(), &size)) kerning_.clear();
}
Face::~Face() { FT_Done_Face(font_); }

uint32_t Face::Find(char32_t sign) const { return FT_Get_Char_Index(font_, sign); }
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
