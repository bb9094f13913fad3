// What masks leave of the triangles below them.
#pragma once

#include <vector>

#include "engine/canvas.h"

namespace engine {
class MaskShape {
 public:
  Rect inside{vec2(-1e9f), vec2(2e9f)};  // where something can be seen at all
  void Add(const vec2 (&corners)[4]);    // of a mask, in order round it
  bool operator==(const MaskShape&) const = default;

  bool Hides(const Rect& bounds) const;    // all of it
  bool Touches(const Rect& bounds) const;  // a part may have to go
  // Adds the triangles of `from` between these indices, and cuts them.
  void Trim(const std::vector<Shape::Corner>& corners, const uint32_t* begin, const uint32_t* end, Shape& into) const;

 private:
  bool cuts_ = false;        // else it only tells what is off the screen
  std::vector<vec2> shape_;  // round it, counter-clockwise; none: all of `inside`
};
}  // namespace engine
