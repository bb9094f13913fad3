#include "game/live/screens/spot_lights.h"

#include <cmath>

#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(SpotLights)

void SpotLights::Build(Shape& shape) {
  const float top = Object()->Parent()->Area().size.y / 2 + 10;                // high screens have them higher
  constexpr float floor = -240, lamp = 20, spot = 180, swing = 24, round = 8;  // beats of a swing
  constexpr float lamps[] = {-480, -240, 0, 240, 480}, spots[] = {-350, -175, 0, 175, 350};
  constexpr size_t colors[] = {3, 1, 0, 2, 4};  // those of the five below
  shape.Use(nullptr);
  for (size_t i = 0; i < 5; ++i) {
    const float turn = (beats / round + 0.5f * float(i % 2)) * 6.2831853f;
    const float middle = spots[i] + swing * std::sin(turn);
    Color near = Look::lines[colors[i]], far = near;
    near.a = 0.22f + 0.1f * std::cos(turn);
    far.a = 0.6f * near.a;
    const uint32_t left = shape.AddCorner({lamps[i] - lamp / 2, top}, {}, near),
                   right = shape.AddCorner({lamps[i] + lamp / 2, top}, {}, near),
                   lowerRight = shape.AddCorner({middle + spot / 2, floor}, {}, far),
                   lowerLeft = shape.AddCorner({middle - spot / 2, floor}, {}, far);
    shape.AddTriangle(left, right, lowerRight);
    shape.AddTriangle(left, lowerRight, lowerLeft);
  }
}
}  // namespace Live::InGame
