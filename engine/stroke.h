// Paths for widgets that draw several lines side by side.
#pragma once

#include <vector>

#include "engine/maths.h"

namespace engine {
// Rounds the corners of a path with arcs of this radius.
std::vector<vec2> RoundWay(const std::vector<vec2>& corners, float turn);
std::vector<vec2> CutWay(const std::vector<vec2>& way, float begin,
                         float end);  // begin and end are shares of its length
std::vector<vec2> WayBeside(const std::vector<vec2>& way,
                            float distance);  // on its left; a negative distance: on its right
}  // namespace engine
