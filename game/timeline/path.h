// The way of an object through the positions of several keys.
#pragma once

#include <span>

#include "engine/maths.h"

namespace Pavorine {
using namespace engine;

class PVPathPreview {
 public:
  // Curved: through all points without a corner. A path that ends where it begins has none there either.
  PVPathPreview(std::span<const vec3> through, bool isCurved);

  vec3 GetPoint(float share) const;       // takes the same time from each point to the next
  vec3 GetConstPoint(float share) const;  // moves at a constant speed
  float PathLength() const { return lengths_.back(); }

 private:
  vec3 At(size_t from, float share) const;
  std::vector<vec3> points_;    // with one before and one behind the path, which only bend its ends
  std::vector<float> lengths_;  // of the path up to each of the samples, which stand at equal shares
  bool isCurved_;
};
}  // namespace Pavorine
