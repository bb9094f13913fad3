// The faces of the dancers behind the notes, which words should not cover.
#pragma once

#include <array>

#include "engine/maths.h"

namespace Live {
struct SeenFace {
  engine::vec2 middle{0};  // in the play area
  float radius = 0;        // 0: it is not to be seen
};
using SeenFaces = std::array<SeenFace, 5>;
}  // namespace Live
