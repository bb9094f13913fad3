// Lines with round ends, and their paths.
#pragma once

#include <vector>

#include "engine/widget.h"

namespace engine {
// A line through several points, with round ends.
class Stroke : public Widget {
  FIELDS_OF(Stroke, Widget, points, turn, width, begin, end)

 public:
  std::vector<vec2> points;  // canvas units from the pivot
  float turn = 0;            // radius with which the corners are rounded
  float width = 4;
  float begin = 0, end = 1;  // the drawn part, as shares of the length
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

// For widgets that draw several lines side by side. The last parameter is an old list whose memory is used again.

// Rounds the corners of a path with arcs of this radius.
std::vector<vec2> RoundPath(const std::vector<vec2>& corners, float turn, std::vector<vec2> path = {});
// The part of a path between two shares of its length.
std::vector<vec2> CutPath(const std::vector<vec2>& path, float begin, float end, std::vector<vec2> part = {});
// A path at this distance on the left; a negative distance is on the right.
std::vector<vec2> PathBeside(const std::vector<vec2>& path, float distance);
}  // namespace engine
