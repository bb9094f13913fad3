/*
 * Draws each scrap as a short stroke and goes through the line colors in turn.
 */
#include "game/ui/effects/scraps.h"

#include "engine/stroke.h"
#include "game/ui/look.h"

namespace Ui {
REGISTER(Scraps)

void Scraps::Build(Shape& shape) {
  for (size_t i = 0; i < scraps.size(); ++i) {
    // The list counts y downwards, the shape upwards: {10, 20, 90, 30} runs from (10, -20) to (10,
    // -50).
    const vec2 begin(scraps[i].x, -scraps[i].y);
    // A dot keeps a tiny length, so that its stroke still has a direction.
    const float angle = glm::radians(scraps[i].z), length = std::max(scraps[i].w, 0.1f);
    const vec2 end = begin + length * vec2(std::cos(angle), -std::sin(angle));
    const vec2 way[] = {begin, end};
    shape.AddStroke(way, width, Live::Look::lines[i % std::size(Live::Look::lines)]);
  }
}
}  // namespace Ui
