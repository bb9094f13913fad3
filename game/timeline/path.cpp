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

vec3 PVPathPreview::At(size_t from, float t) const {
  const vec3 a = points_[from], b = points_[from + 1], c = points_[from + 2], d = points_[from + 3];
  if (!isCurved_) return b + (c - b) * t;
  return 0.5f *
         (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t + (3.0f * (b - c) + d - a) * t * t * t);
}
vec3 PVPathPreview::GetPoint(float share) const {
  if (points_.size() < 4) return points_[1];
  const auto ways = float(points_.size() - 3);
  const float at = share * ways, way = Clamp(std::floor(at), 0, ways - 1);  // an ease may lead beyond the ends
  return At(size_t(way), at - way);
}
vec3 PVPathPreview::GetConstPoint(float share) const {
  const float length = PathLength() * share;
  if (share <= 0 || share >= 1 || PathLength() == 0) return GetPoint(share);
  const auto behind = std::ranges::upper_bound(lengths_, length);
  const auto sample = float(behind - lengths_.begin() - 1), samples = float(lengths_.size() - 1);
  return GetPoint((sample + (length - behind[-1]) / (*behind - behind[-1])) / samples);
}
}  // namespace Pavorine
