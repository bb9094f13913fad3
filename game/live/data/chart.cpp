#include "game/live/data/chart.h"

namespace Live {
std::vector<vec2> Chart::BendPath(std::span<const vec2> points) {
  constexpr int pieces = 30;  // pieces between two points
  const bool isStraight = points.size() <= 4;
  const size_t first = points.size() > 2 ? 1 : 0, last = points.size() - 1 - first;
  std::vector<vec2> path{points[first]};
  for (size_t i = first; i < last; ++i) {
    const vec2 from = points[i], to = points[i + 1];
    const vec2 out = isStraight ? to - from : (to - points[i - 1]) * 0.5f;
    const vec2 in = isStraight ? to - from : (points[i + 2] - from) * 0.5f;
    for (int piece = 1; piece <= pieces; ++piece) {
      const float t = float(piece) / pieces, t2 = t * t, t3 = t2 * t;
      path.push_back((2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * out + (3 * t2 - 2 * t3) * to + (t3 - t2) * in);
    }
  }
  return path;
}
}  // namespace Live
