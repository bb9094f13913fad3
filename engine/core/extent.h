// The smallest box around some points.
#pragma once

#include <glm/common.hpp>

#include "engine/maths.h"

namespace engine {
template <class Point> struct Extent {
  Point low{1e30f}, high{-1e30f};
  bool IsEmpty() const { return low.x > high.x; }
  void Add(const Point& point) {
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
};
inline Rect ToRect(const Extent<vec2>& extent) { return {extent.low, extent.high - extent.low}; }
inline Bounds ToBounds(const Extent<vec3>& extent) {
  return {(extent.low + extent.high) * 0.5f, extent.high - extent.low};
}
}  // namespace engine
