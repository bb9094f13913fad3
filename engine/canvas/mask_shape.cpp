#include "engine/canvas/mask_shape.h"

#include <algorithm>

#include <glm/common.hpp>

namespace engine {
namespace {
float Cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }
float Left(vec2 from, vec2 to, vec2 point) { return Cross(to - from, point - from); }

vec2 Mix(vec2 a, vec2 b, float t) { return a + (b - a) * t; }
uint32_t Mix(uint32_t a, uint32_t b, float t) {
  if (a == b) return a;
  uint32_t mixed = 0;
  for (int i = 0; i < 32; i += 8) {
    const float from = float(a >> i & 255), to = float(b >> i & 255);
    mixed |= uint32_t(from + (to - from) * t + 0.5f) << i;
  }
  return mixed;
}
Shape::Corner Mix(const Shape::Corner& a, const Shape::Corner& b, float t) {
  return {a.position + (b.position - a.position) * t, Mix(a.uv, b.uv, t), Mix(a.color, b.color, t),
          Mix(a.outlineColor, b.outlineColor, t), Mix(a.field, b.field, t)};
}

// Keeps the part of a polygon where `side` is not negative.
template <class Point, class Side> void Cut(std::vector<Point>& polygon, Side side) {
  static std::vector<Point> kept;
  kept.clear();
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Point &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    const float before = side(a), after = side(b);
    if (before >= 0) kept.push_back(a);
    // Always calculated from the inner to the outer point, so that adjacent triangles get exactly the same corner.
    if (before >= 0 && after < 0) kept.push_back(Mix(a, b, before / (before - after)));
    if (before < 0 && after >= 0) kept.push_back(Mix(b, a, after / (after - before)));
  }
  polygon.swap(kept);
}
}  // namespace

void MaskShape::Add(const vec2 (&c)[4]) {
  const vec2 low = glm::min(glm::min(c[0], c[1]), glm::min(c[2], c[3]));
  const vec2 high = glm::max(glm::max(c[0], c[1]), glm::max(c[2], c[3]));
  const vec2 from = glm::max(low, inside.min), to = glm::min(high, inside.Max());
  const float slack = 0.01f;
  const auto isStraight = [&](vec2 a, vec2 b) { return std::abs(a.x - b.x) < slack || std::abs(a.y - b.y) < slack; };
  const bool isTurned = !isStraight(c[0], c[1]) || !isStraight(c[1], c[2]) || !shape_.empty();
  if (isTurned) {
    if (shape_.empty())
      shape_ = {inside.min, {inside.Max().x, inside.min.y}, inside.Max(), {inside.min.x, inside.Max().y}};
    const float round = Left(c[0], c[1], c[2]) < 0 ? -1 : 1;
    for (int i = 0; i < 4; ++i) Cut(shape_, [&](vec2 p) { return Left(c[i], c[(i + 1) % 4], p) * round; });
  }
  const bool isGone = isTurned && shape_.size() < 3;
  inside = {from, isGone ? vec2(0) : glm::max(vec2(0), to - from)};
  cuts_ = true;
}

bool MaskShape::Hides(const Rect& b) const {
  const vec2 low = inside.min, high = inside.Max();
  return b.min.x >= high.x || b.min.y >= high.y || b.Max().x <= low.x || b.Max().y <= low.y ||
         (cuts_ && (inside.size.x <= 0 || inside.size.y <= 0));
}
bool MaskShape::Touches(const Rect& b) const {
  return cuts_ && (!shape_.empty() || !inside.Contains(b.min) || !inside.Contains(b.Max()));
}

void MaskShape::Trim(const std::vector<Shape::Corner>& corners, const uint32_t* begin, const uint32_t* end,
                     Shape& into) const {
  static std::vector<Shape::Corner> polygon;
  const vec2 low = inside.min, high = inside.Max();
  for (const uint32_t* i = begin; i < end; i += 3) {
    polygon = {corners[i[0]], corners[i[1]], corners[i[2]]};
    Cut(polygon, [&](const Shape::Corner& c) { return c.position.x - low.x; });
    Cut(polygon, [&](const Shape::Corner& c) { return high.x - c.position.x; });
    Cut(polygon, [&](const Shape::Corner& c) { return c.position.y - low.y; });
    Cut(polygon, [&](const Shape::Corner& c) { return high.y - c.position.y; });
    for (size_t k = 0; k < shape_.size(); ++k)
      Cut(polygon,
          [&](const Shape::Corner& c) { return Left(shape_[k], shape_[(k + 1) % shape_.size()], c.position); });
    const auto first = uint32_t(into.corners.size());
    into.corners.insert(into.corners.end(), polygon.begin(), polygon.end());
    for (uint32_t k = 2; k < polygon.size(); ++k)
      into.indices.insert(into.indices.end(), {first, first + k - 1, first + k});
  }
}
}  // namespace engine
