// Pictures while they are packed: red, green, blue and alpha, the colors multiplied by it, the first row on top.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/maths.h"

namespace pack {
struct Painting {
  Painting() = default;
  Painting(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height) * 4) {}
  uint8_t* At(int x, int y) { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
  const uint8_t* At(int x, int y) const { return const_cast<Painting*>(this)->At(x, y); }
  Painting Half() const;
  Painting Part(engine::vec4 from, int toWidth, int toHeight) const;  // left, top, width, height
  std::string ToPng() const;
  std::string ToJpeg() const;

  int width = 0, height = 0;
  std::vector<uint8_t> pixels;
};

// A PNG or JPEG, for which the game has room.
struct PictureFile {
  std::string bytes;
  int width = 0, height = 0;
};

// Either throws when the file cannot be read.
Painting ReadPicture(const std::string& file);  // PNG, JPEG

// An SVG. `color` stands for its "currentColor", unless that is empty.
class Drawing {
 public:
  explicit Drawing(const std::string& file);
  Painting Draw(float pixelsToUnit, const std::string& color = {}) const;
  using SizeFor = std::function<engine::vec2(engine::vec2 units)>;
  Painting Draw(const SizeFor& sizeFor, const std::string& color = {}) const;
  bool UsesCurrentColor() const { return text_.find("currentColor") != text_.npos; }
  engine::vec4 Border() const;             // in units: left, bottom, right, top
  std::vector<std::string> Links() const;  // the files that it shows

 private:
  std::string file_, text_;
};
}  // namespace pack
