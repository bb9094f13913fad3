// Paths for widgets that draw several lines side by side.
#pragma once

#include <vector>

#include "engine/maths.h"

namespace engine {
// Rounds the corners of a path with arcs of this radius.
std::vector<vec2> RoundWay(const std::vector<vec2>& corners, float turn);
// The part of a path between two shares of its length.
std::vector<vec2> CutWay(const std::vector<vec2>& way, float begin, float end);
// A path at this distance on the left; a negative distance is on the right.
std::vector<vec2> WayBeside(const std::vector<vec2>& way, float distance);
}  // namespace engine
