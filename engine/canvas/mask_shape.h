// Clips triangles to the masks above them.
#pragma once

#include <vector>

#include "engine/canvas.h"

namespace engine {
class MaskShape {
 public:
  Rect inside{vec2(-1e9f), vec2(2e9f)};  // the bounds of the visible area
  void Add(const vec2 (&corners)[4]);    // intersects the area with a mask, whose corners are given in order
  bool operator==(const MaskShape&) const = default;

  bool Hides(const Rect& bounds) const;    // completely
  bool Touches(const Rect& bounds) const;  // at least partly, so the triangles must be clipped
  // Clips the triangles with these indices and adds them to `into`.
  void Trim(const std::vector<Shape::Corner>& corners, const uint32_t* begin, const uint32_t* end, Shape& into) const;

 private:
  bool cuts_ = false;        // false: there is no mask, and `inside` is only the screen
  std::vector<vec2> shape_;  // a convex polygon, counter-clockwise; empty: the same as `inside`
};
}  // namespace engine
