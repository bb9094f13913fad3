/*
 * Lays a number out as a row of pictures and draws it with an optional outline. Write splits the
 * value into signs from right to left and adds up their widths. WantedSize needs just that sum,
 * while Build goes through the row backwards to draw from left to right. The pictures come with
 * Awake, so there is no size before it.
 */
#include "game/ui/digits.h"

#include <algorithm>
#include <cmath>

#include "engine/assets.h"

namespace Ui {
REGISTER(Digits)
static constexpr size_t kComma = 10;

void Digits::Awake() {
  for (size_t i = 0; i < 10; ++i) pictures_[i] = BuiltIn<Sprite>(Format("look/parts/num-{0}-white", i));
  pictures_[kComma] = BuiltIn<Sprite>("look/parts/num-comma-white");
}

// An int has at most ten digits, and those take three commas: 13 signs.
struct Digits::Row {
  struct {
    size_t picture;
    float width;
  } signs[13];  // from right to left
  size_t count = 0;
  float width = 0;
};

Digits::Row Digits::Write() const {
  Row row;
  const auto add = [&](size_t picture) {
    // A number with leading zeros does not move while it counts.
    const Ref<Sprite>& own = pictures_[places && picture != kComma ? 0 : picture];
    row.signs[row.count++] = {picture, own->pixels.size.x / own->scale * scale};
    row.width += row.signs[row.count - 1].width;
  };
  // Negative values appear as 0.
  int rest = std::max(value, 0);
  // At least one digit is written, so 0 is visible. With 4 places, 57 gives 7, 5, 0, 0.
  for (int digits = 0; digits < 10 && (rest || digits < std::max(places, 1)); rest /= 10, ++digits) {
    // A comma goes in before the fourth, seventh and tenth digit from the right: 984120 is stored
    // as 0, 2, 1, comma, 4, 8, 9.
    if (isGrouped && digits && digits % 3 == 0) add(kComma);
    add(size_t(rest % 10));
  }
  return row;
}

vec2 Digits::WantedSize(float) const {
  if (!pictures_[0]) return vec2(0);  // it has not been shown yet
  return {Write().width, pictures_[0]->pixels.size.y / pictures_[0]->scale * scale};
}

void Digits::Build(Shape& shape) {
  const auto [signs, count, width] = Write();
  shape.Use(pictures_[0]->texture);  // all digits are in one atlas texture
  const vec2 whole(pictures_[0]->texture->Width(), pictures_[0]->texture->Height());
  constexpr int kAround = 12;
  // Layers 0 to 11 draw the row in the outline's color, shifted in steps of 30 degrees around its
  // place. Layer 12 puts the number itself on top; without an outline it is the only one.
  for (int layer = outline > 0 ? 0 : kAround; layer <= kAround; ++layer) {
    const float angle = float(layer) / kAround * 6.2831853f;
    const vec2 aside = layer < kAround ? vec2(std::cos(angle), std::sin(angle)) * outline : vec2(0);
    float x = places ? 0 : -width * Object()->pivot.x;
    bool isLeading = places > 0;
    for (size_t i = count; i--;) {
      // Zeros count as leading up to the first other digit, but never the last sign: with 3
      // places, 0 shows two pale zeros and one in full color.
      isLeading = isLeading && !signs[i].picture && i;
      const Color& ink = layer < kAround ? outlineColor : isLeading ? zeroColor : color;
      const Sprite& picture = *pictures_[signs[i].picture];
      const vec2 size = picture.pixels.size / picture.scale * scale;
      // With fixed places a digit's cell is as wide as a 0, and a narrower 1 stands in its middle.
      const vec2 low = vec2(x + (signs[i].width - size.x) / 2, -size.y / 2) + aside;
      shape.AddRect({low, size}, {picture.pixels.min / whole, picture.pixels.size / whole}, ink);
      x += signs[i].width;
    }
  }
}
}  // namespace Ui
