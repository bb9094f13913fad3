// Plates and strokes. Their edges fade out over one screen pixel, which makes them smooth.
#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>

#include "engine/canvas.h"

namespace engine {
REGISTER(Plate)
REGISTER(Stroke)

namespace {
constexpr float kPi = 3.14159265f;

float PixelsInAUnit() { return Canvas::UnitsToPixels({1, 0}).x - Canvas::UnitsToPixels({0, 0}).x; }

int StepsOf(float angle, float radius) {  // enough steps that the chords stay within 0.05 units of the arc
  return std::max(1, Ceil(std::abs(angle) / std::sqrt(0.4f / std::max(radius, 0.1f))));
}
vec2 Turned(vec2 direction, float angle) {
  const float c = std::cos(angle), s = std::sin(angle);
  return {direction.x * c - direction.y * s, direction.x * s + direction.y * c};
}

// Draws the antialiased side of a line: solid up to half a pixel inside of the edge, transparent half a pixel outside.
struct Brush {
  Shape& shape;
  Color solid, gone;
  float half;  // half the width of a pixel

  Brush(Shape& shape, const Color& color, float pixels)
      : shape(shape), solid(color), gone(color), half(0.5f / std::max(pixels, 0.01f)) {
    gone.a = 0;
  }
  uint32_t Add(vec2 place, vec2 outwards, float radius) const {
    const uint32_t inner = shape.AddCorner(place + outwards * std::max(0.0f, radius - half), {}, solid);
    shape.AddCorner(place + outwards * (radius + half), {}, gone);
    return inner;
  }
  void Join(uint32_t a, uint32_t b) const {  // connects two corners with the fading strip between them
    shape.AddTriangle(a, a + 1, b + 1);
    shape.AddTriangle(a, b + 1, b);
  }
  // Half a disc at the end of a line.
  void AddEnd(vec2 place, vec2 from, float radius) const {
    const uint32_t middle = shape.AddCorner(place, {}, solid);
    uint32_t last = Add(place, from, radius);
    const int steps = StepsOf(kPi, radius);
    for (int i = 1; i <= steps; ++i) {
      const uint32_t next = Add(place, Turned(from, kPi * float(i) / float(steps)), radius);
      shape.AddTriangle(middle, last, next);
      Join(last, next);
      last = next;
    }
  }
};
}  // namespace

std::vector<vec2> RoundPath(const std::vector<vec2>& points, float turn, std::vector<vec2> path) {
  path.clear();
  for (size_t i = 0; i < points.size(); ++i) {
    const vec2 at = points[i];
    const vec2 in = i ? at - points[i - 1] : vec2(0), out = i + 1 < points.size() ? points[i + 1] - at : vec2(0);
    const float inLength = glm::length(in), outLength = glm::length(out);
    const float angle = inLength > 0 && outLength > 0 ? std::atan2(in.x * out.y - in.y * out.x, glm::dot(in, out)) : 0;
    const float reach = turn * std::tan(std::abs(angle) / 2);
    if (turn <= 0 || std::abs(angle) < 1e-3f || std::abs(angle) > 3) {
      path.push_back(at);
      continue;
    }
    const vec2 from = at - in / inLength * reach;
    const vec2 aside = Turned(in / inLength, angle > 0 ? kPi / 2 : -kPi / 2), center = from + aside * turn;
    const int steps = StepsOf(angle, turn);
    for (int k = 0; k <= steps; ++k) path.push_back(center - Turned(aside, angle * float(k) / float(steps)) * turn);
  }
  // The end of an arc can be the beginning of the next one.
  const auto isSame = [](vec2 a, vec2 b) { return glm::distance(a, b) < 1e-3f; };
  path.erase(std::unique(path.begin(), path.end(), isSame), path.end());
  return path;
}

std::vector<vec2> CutPath(const std::vector<vec2>& path, float begin, float end, std::vector<vec2> part) {
  if (begin <= 0 && end >= 1) {
    part = path;
    return part;
  }
  part.clear();
  float length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
  const float from = Clamp01(begin) * length, to = Clamp01(end) * length;
  float at = 0;
  for (size_t i = 1; i < path.size() && from < to; ++i) {
    const float piece = glm::distance(path[i - 1], path[i]), next = at + piece;
    if (next > from && at < to) {
      if (part.empty()) part.push_back(Lerp(path[i - 1], path[i], (from - at) / piece));
      part.push_back(Lerp(path[i - 1], path[i], (to - at) / piece));
    }
    at = next;
  }
  return part;
}
std::vector<vec2> PathBeside(const std::vector<vec2>& path, float distance) {
  std::vector<vec2> beside;
  for (size_t i = 0; i < path.size() && path.size() > 1; ++i) {
    const vec2 in = glm::normalize(path[std::max(i, size_t(1))] - path[std::max(i, size_t(1)) - 1]);
    const vec2 out = i + 1 < path.size() ? glm::normalize(path[i + 1] - path[i]) : in;
    const vec2 side = Turned(in + out, kPi / 2);
    beside.push_back(path[i] + side * (distance * 2 / std::max(0.1f, glm::dot(side, side))));
  }
  return beside;
}

void Shape::AddRound(const Rect& place, const Rect& uv, const Color& color, float radius) {
  if (place.size.x <= 0 || place.size.y <= 0) return;
  const size_t begin = corners.size();
  const Brush brush(*this, color, PixelsInAUnit());
  const float round = std::min({std::max(radius, brush.half), place.size.x / 2, place.size.y / 2});
  const vec2 center = place.Center(), half = place.size * 0.5f - round;
  const int steps = StepsOf(kPi / 2, round);
  for (int corner = 0; corner < 4; ++corner) {
    const vec2 from = center + half * vec2(corner == 0 || corner == 3 ? 1 : -1, corner < 2 ? 1 : -1);
    for (int i = 0; i <= steps; ++i) {
      const float angle = kPi / 2 * (float(corner) + float(i) / float(steps));
      brush.Add(from, {std::cos(angle), std::sin(angle)}, round);
    }
  }
  // Filled in rows, from the right edge to the left one. A fan of narrow triangles takes far longer.
  const int count = 4 * (steps + 1);
  const auto at = [&](int number) { return uint32_t(begin) + 2 * uint32_t(number % count); };
  for (int i = 0; i < count; ++i) brush.Join(at(i), at(i + 1));
  const auto addRow = [&](int right, int left) {  // ends where the next corners of both edges are
    AddTriangle(at(right), at(right + 1), at(left - 1));
    AddTriangle(at(right), at(left - 1), at(left));
  };
  for (int i = 0; i < steps; ++i) {
    addRow(i, 2 * steps + 1 - i);
    addRow(2 * steps + 2 + i, count - 1 - i);
  }
  AddTriangle(at(0), at(2 * steps + 1), at(2 * steps + 2));
  AddTriangle(at(0), at(2 * steps + 2), at(count - 1));
  for (size_t i = begin; i < corners.size(); ++i)
    corners[i].uv = uv.min + (vec2(corners[i].position) - place.min) / place.size * uv.size;
}

void Shape::AddStroke(std::span<const vec2> path, float width, const Color& color) {
  if (path.size() < 2) return;
  const Brush brush(*this, color, PixelsInAUnit());
  const float radius = width / 2;
  uint32_t left = 0, right = 0;
  for (size_t i = 0; i < path.size(); ++i) {
    const vec2 in = glm::normalize(i ? path[i] - path[i - 1] : path[1] - path[0]);
    const vec2 out = i + 1 < path.size() ? glm::normalize(path[i + 1] - path[i]) : in;
    const vec2 sum = in + out, side = Turned(glm::length(sum) > 0.1f ? glm::normalize(sum) : in, kPi / 2);
    const float stretch =
        1 / std::max(0.3f, glm::dot(side, Turned(in, kPi / 2)));  // limits the length of sharp corners
    if (!i) brush.AddEnd(path[i], side, radius);
    const uint32_t nextLeft = brush.Add(path[i], side * stretch, radius);
    const uint32_t nextRight = brush.Add(path[i], -side * stretch, radius);
    if (i) {
      AddTriangle(left, right, nextRight);
      AddTriangle(left, nextRight, nextLeft);
      brush.Join(left, nextLeft);
      brush.Join(right, nextRight);
    }
    left = nextLeft;
    right = nextRight;
    if (i + 1 == path.size()) brush.AddEnd(path[i], -side, radius);
  }
}

void Plate::Build(Shape& shape) { shape.AddRound(Object()->Area(), {}, color, radius); }

void Stroke::Build(Shape& shape) {
  static std::vector<vec2> path, part;
  path = RoundPath(points, turn, std::move(path));
  part = CutPath(path, begin, end, std::move(part));
  shape.AddStroke(part, width, color);
}
}  // namespace engine
