#include "game/live/screens/dialogs/five_lines.h"

#include <algorithm>

#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(RestingLines)
REGISTER(LifeLines)
REGISTER(SongPosition)

namespace {
constexpr Color kRule{0.827f, 0.894f, 0.902f, 1};

void AddLine(Shape& shape, vec2 from, vec2 to, float width, const Color& color) {
  const vec2 way[] = {from, to};
  shape.AddStroke(way, width, color);
}
}  // namespace

void RestingLines::Build(Shape& shape) {
  constexpr float pitch = 22, outside = 1400;
  constexpr float ends[2][5] = {{-390, -424, -402, -430, -396}, {396, 430, 402, 424, 390}};
  for (const bool isEdge : {true, false})
    for (const auto& side : ends)
      for (int line = 0; line < 5; ++line) {
        const float y = pitch * float(2 - line);
        Color paint = isEdge ? kWhite : Look::lines[line];
        paint.a *= color.a;
        AddLine(shape, {side[line] < 0 ? -outside : outside, y}, {side[line] * gap, y}, isEdge ? 24 : 14, paint);
      }
}

void LifeLines::Build(Shape& shape) {
  constexpr float pitch = 9, width = 6, ends[] = {1, 1, 0.805f, 0.44f, 0.153f};
  const float whole = Object()->Area().size.x, left = -whole / 2;
  for (int line = 0; line < 5; ++line) {
    const float y = pitch * float(2 - line);
    AddLine(shape, {left, y}, {left + whole, y}, width, kRule);
    AddLine(shape, {left, y}, {left + whole * ends[line], y}, width, Look::lines[line]);
  }
}

void SongPosition::Build(Shape& shape) {
  constexpr float pitch = 4, width = 2.4f;
  constexpr float stagger[] = {-2, 4, -6, 8, 0};
  const float left = -Object()->Area().size.x / 2, right = -left, now = left + (right - left) * share;
  for (int line = 0; line < 5; ++line) {
    const float y = pitch * float(2 - line);
    AddLine(shape, {left, y}, {right, y}, width, kRule);
    if (const float end = std::min(now + stagger[line], right); end > left)
      AddLine(shape, {left, y}, {end, y}, width, Look::lines[line]);
  }
}
}  // namespace Live::InGame
