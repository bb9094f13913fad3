/*
 * Draws a number out of ten pictures of digits. Build first collects the digits from the right,
 * with their widths, and then draws them from the left, the outline below the number itself.
 */
#include "game/gallery/digits.h"

#include <algorithm>
#include <cmath>

#include "game/gallery/pen.h"

namespace Gallery {
REGISTER(Digits)

void Digits::Awake() {
  for (size_t i = 0; i < 10; ++i) pictures_[i] = BuiltIn<Sprite>(Format("look/parts/num-{0}-white", i));
}

void Digits::Build(Shape& shape) {
  struct {
    size_t digit;
    float width;
  } signs[10];
  size_t count = 0;
  float width = 0;
  // At least one digit is taken, so 0 still shows, and a negative value shows as 0. With 4 places,
  // 42 is collected as 2, 4, 0, 0.
  for (int rest = std::max(value, 0); count < 10 && (rest || int(count) < std::max(places, 1)); rest /= 10, ++count) {
    const Ref<Sprite>& picture = pictures_[size_t(rest % 10)];
    // A filled up number keeps still while it counts.
    const float own = places ? pictures_[0]->pixels.size.x : picture->pixels.size.x;
    signs[count] = {size_t(rest % 10), own / picture->scale * scale};
    width += signs[count].width;
  }
  Pen pen(shape);
  constexpr int kAround = 12;
  // Twelve copies around a circle make the outline, the thirteenth is the number; without an edge
  // only that one is drawn.
  for (int layer = edge > 0 ? 0 : kAround; layer <= kAround; ++layer) {
    const float angle = float(layer) / kAround * 6.2831853f;
    const vec2 aside = layer < kAround ? vec2(std::cos(angle), std::sin(angle)) * edge : vec2(0);
    float x = places ? 0 : -width / 2;
    bool isLeading = places > 0;
    for (size_t i = count; i--;) {
      // The last digit never counts as leading: 0000 has three zeros in zeroColor and one in
      // color.
      isLeading = isLeading && !signs[i].digit && i;
      const Color& ink = layer < kAround ? edgeColor : isLeading ? zeroColor : color;
      pen.Draw(pictures_[signs[i].digit], vec2(x + signs[i].width / 2, 0) + aside, scale, ink);
      x += signs[i].width;
    }
  }
}
}  // namespace Gallery
