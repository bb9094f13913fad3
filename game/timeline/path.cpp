#include "game/timeline/path.h"

#include <algorithm>

#include <glm/geometric.hpp>

namespace Pavorine {
PVPathPreview::PVPathPreview(std::span<const vec3> through, bool isCurved) : isCurved_(isCurved && through.size() > 2) {
  constexpr size_t samplesForEach = 16;
  const vec3 first = through.front(), last = through.back();
  const bool isClosed = isCurved_ && first == last;
  const vec3 beforeLast = through[std::max<size_t>(through.size(), 2) - 2];
  points_.push_back(isClosed ? beforeLast : first);
  points_.insert(points_.end(), through.begin(), through.end());
  points_.push_back(isClosed ? through[1] : 2.0f * last - beforeLast);

  const size_t samples = isCurved_ ? samplesForEach * through.size() : std::max<size_t>(through.size(), 2) - 1;
  lengths_.push_back(0);
  for (size_t i = 1; i <= samples; ++i) {
    const float step = 1 / float(samples);
    lengths_.push_back(lengths_.back() + glm::distance(GetPoint(float(i - 1) * step), GetPoint(float(i) * step)));
  }
}

// The index of the segment, and the share of it. An ease may lead beyond the ends of the path.
std::pair<size_t, float> PVPathPreview::SegmentAt(float share) const {
  const auto segments = float(points_.size() - 3);
  const float at = share * segments, segment = Clamp(std::floor(at), 0, segments - 1);
  return {size_t(segment), at - segment};
}
vec3 PVPathPreview::GetPoint(float share) const {
  if (points_.size() < 4) return points_[1];
  const auto [i, t] = SegmentAt(share);
  if (!isCurved_) return points_[i + 1] + (points_[i + 2] - points_[i + 1]) * t;
  return CurveSegment(points_[i], points_[i + 1], points_[i + 2], points_[i + 3]).At(t);
}
vec3 PVPathPreview::Velocity(float share) const {
  if (points_.size() < 4) return vec3(0);
  const auto [i, t] = SegmentAt(share);
  if (!isCurved_) return points_[i + 2] - points_[i + 1];
  return CurveSegment(points_[i], points_[i + 1], points_[i + 2], points_[i + 3]).Velocity(t);
}
std::vector<float> PVPathPreview::WaypointsLengths(int subdivisions) const {
  std::vector<float> lengths(points_.size() - 3);
  const int samples = subdivisions * int(lengths.size());
  for (int i = 0; i < samples; ++i)
    lengths[size_t(i / subdivisions)] +=
        glm::distance(GetPoint(float(i) / float(samples)), GetPoint(float(i + 1) / float(samples)));
  return lengths;
}
vec3 PVPathPreview::GetConstPoint(float share) const {
  const float length = PathLength() * share;
  if (share <= 0 || share >= 1 || PathLength() == 0) return GetPoint(share);
  const auto behind = std::ranges::upper_bound(lengths_, length);
  const auto sample = float(behind - lengths_.begin() - 1), samples = float(lengths_.size() - 1);
  return GetPoint((sample + (length - behind[-1]) / (*behind - behind[-1])) / samples);
}

namespace PVUtil {
vec3 PointOnPath(std::span<const vec3> points, float share) {
  const size_t count = points.size();
  if (count < 2) return count ? points[0] : vec3(0);
  const float at = share * float(count - 1);
  const auto i = size_t(Clamp(std::floor(at), 0, float(count - 2)));
  const bool isClosed = glm::distance(points.front(), points.back()) < 1e-5f;
  const vec3 before = i ? points[i - 1] : isClosed ? points[count - 2] : 2.0f * points[0] - points[1];
  const vec3 behind = i + 2 < count ? points[i + 2] : isClosed ? points[1] : 2.0f * points[i + 1] - points[i];
  return CurveSegment(before, points[i], points[i + 1], behind).At(at - float(i));
}
vec3 PointOnPath(std::span<const Ref<GameObject>> objects, float share, bool isLocal) {
  std::vector<vec3> points;
  for (const Ref<GameObject>& object : objects) points.push_back(isLocal ? object->localPosition : object->Position());
  return PointOnPath(points, share);
}
void PutOnPath(GameObject& object, std::span<const vec3> points, float share, bool isLocal) {
  if (isLocal) object.localPosition = PointOnPath(points, share);
  else object.SetPosition(PointOnPath(points, share));
}
void PutOnPath(GameObject& object, std::span<const Ref<GameObject>> objects, float share, bool isPathLocal,
               bool isLocal) {
  const vec3 point = PointOnPath(objects, share, isPathLocal);
  PutOnPath(object, {&point, 1}, 0, isLocal);
}

float clerp(float start, float end, float share) {
  const float way = end - start;
  return start + (way - (way > 180 ? 360.0f : way < -180 ? -360.0f : 0.0f)) * share;
}
float EaseInExpoReversed(float start, float /*end*/, float value) { return 1 + std::log2(value - start) / 10; }
}  // namespace PVUtil
}  // namespace Pavorine
