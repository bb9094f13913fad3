#include "game/ui/effects/filling_lines.h"

#include "game/ui/look.h"

namespace Ui {
REGISTER(FillingLines)

float FillingLines::ShareOf(float share, int line) { return Clamp01(share * 5 - float(line)); }

void FillingLines::Build(Shape& shape) {
  constexpr Color empty{0.882f, 0.922f, 0.925f, 1};
  const vec2 size = Object()->Area().size;
  const float pitch = size.y / 5.2f, width = pitch * 0.58f, right = (size.x - width) / 2, left = -right;
  shape.Use(nullptr);
  shape.AddRect({-size / 2.0f, size}, {}, kWhite);
  for (int line = 0; line < 5; ++line) {
    const float y = pitch * float(2 - line);
    const auto draw = [&](float end, const Color& its) {
      const vec2 way[] = {{left, y}, {end, y}};
      shape.AddStroke(way, width, its);
    };
    draw(right, empty);
    if (const float full = ShareOf(share, line); full > 0) draw(Lerp(left, right, full), Live::Look::lines[line]);
  }
}
}  // namespace Ui
