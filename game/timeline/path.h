// Paths through several points: straight ones, and Catmull-Rom curves.
#pragma once

#include <span>

#include "engine/object.h"

namespace Pavorine {
using namespace engine;

// A Catmull-Rom curve from the point b to the point c. The points before and behind them, a and d, only bend it.
template <class V> class CurveSegment {
 public:
  CurveSegment(const V& a, const V& b, const V& c, const V& d)
      : b_(b), t_((c - a) / 2.0f), t2_(a - 2.5f * b + 2.0f * c - d / 2.0f), t3_((3.0f * (b - c) + d - a) / 2.0f) {}
  V At(float t) const { return b_ + (t_ + (t2_ + t3_ * t) * t) * t; }
  V Velocity(float t) const { return t_ + (2.0f * t2_ + 3.0f * t3_ * t) * t; }

 private:
  V b_, t_, t2_, t3_;  // the factors of 1, t, t² and t³
};

// The path of an object through the positions of several keys. A segment leads from one point to the next.
class PVPathPreview {
 public:
  // Curved: through all points without a corner. A path that ends where it begins has none there either.
  PVPathPreview(std::span<const vec3> through, bool isCurved);

  vec3 GetPoint(float share) const;       // takes the same time from each point to the next
  vec3 GetConstPoint(float share) const;  // moves at a constant speed
  vec3 Velocity(float share) const;       // of GetPoint, in units for each segment
  float PathLength() const { return lengths_.back(); }
  std::vector<float> WaypointsLengths(int subdivisions = 16) const;  // of the segments

 private:
  std::pair<size_t, float> SegmentAt(float share) const;
  std::vector<vec3> points_;    // with one before and one behind the path, which only bend its ends
  std::vector<float> lengths_;  // of the path up to each of the samples, which stand at equal shares
  bool isCurved_;
};

namespace PVUtil {
// The shares 0 and 1 are the first and the last point, and each segment takes the same share. `isLocal`: the positions
// are relative to the parents.
vec3 PointOnPath(std::span<const vec3> points, float share);
vec3 PointOnPath(std::span<const Ref<GameObject>> objects, float share, bool isLocal = false);
void PutOnPath(GameObject& object, std::span<const vec3> points, float share, bool isLocal = false);
void PutOnPath(GameObject& object, std::span<const Ref<GameObject>> objects, float share, bool isPathLocal = false,
               bool isLocal = false);

float clerp(float start, float end, float share);               // degrees, over the shorter arc; may leave 0 to 360
float EaseInExpoReversed(float start, float end, float value);  // the time at which InExpo has come to the value
}  // namespace PVUtil
}  // namespace Pavorine
