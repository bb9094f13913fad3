// The way of an object through the positions of several keys.
#pragma once

#include <span>

#include "engine/object.h"

namespace Pavorine {
using namespace engine;

class PVPathPreview {
 public:
  // Curved: through all points without a corner. A path that ends where it begins has none there either.
  PVPathPreview(std::span<const vec3> through, bool isCurved);

  vec3 GetPoint(float share) const;       // takes the same time from each point to the next
  vec3 GetConstPoint(float share) const;  // moves at a constant speed
  vec3 Velocity(float share) const;       // of GetPoint, in units for each way between two points
  float PathLength() const { return lengths_.back(); }
  std::vector<float> WaypointsLengths(int subdivisions = 16) const;  // of the ways between each two points

 private:
  std::pair<size_t, float> WayAt(float share) const;
  std::vector<vec3> points_;    // with one before and one behind the path, which only bend its ends
  std::vector<float> lengths_;  // of the path up to each of the samples, which stand at equal shares
  bool isCurved_;
};

namespace PVUtil {
// The shares 0 and 1 are the first and the last point. Each way between two points takes the same share. `isLocal`: the
// places are relative to the parents.
vec3 PointOnPath(std::span<const vec3> points, float share);
vec3 PointOnPath(std::span<const Ref<GameObject>> objects, float share, bool isLocal = false);
void PutOnPath(GameObject& object, std::span<const vec3> points, float share, bool isLocal = false);
void PutOnPath(GameObject& object, std::span<const Ref<GameObject>> objects, float share, bool isPathLocal = false,
               bool isLocal = false);

float clerp(float start, float end, float share);               // degrees, over the shorter arc; may leave 0 to 360
float EaseInExpoReversed(float start, float end, float value);  // the time at which InExpo has come to the value
}  // namespace PVUtil
}  // namespace Pavorine
