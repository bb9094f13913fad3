/*
 * Turns the few points of a note's path into many. Generate lays the curve through them, BendPath
 * chooses between it and a straight line, and the trace functions add directions and mark which
 * points are notes.
 */
#include "game/live/data/chart.h"

#include <cmath>

#include <glm/trigonometric.hpp>

#include "engine/log.h"
#include "game/timeline/path.h"

namespace Live {
std::vector<vec2> Chart::BendPath(std::span<const vec2> points) {
  constexpr int pieces = 30;
  if (points.size() > 4) return Generate(points, pieces);
  // Up to four points give a straight line of 31 points: from the second to the third, or between
  // the only two. Fewer than two are not allowed.
  const size_t first = points.size() > 2 ? 1 : 0;
  std::vector<vec2> path;
  for (int piece = 0; piece <= pieces; ++piece)
    path.push_back(Lerp(points[first], points[first + 1], float(piece) / pieces));
  return path;
}

std::vector<vec2> Chart::Generate(std::span<const vec2> points, int numPoint) {
  if (points.size() < 4) Fail("CatmullRomSpline requires at least 4 points");
  std::vector<vec2> path{points[1]};
  for (size_t i = 1; i + 2 < points.size(); ++i) {
    const Pavorine::CurveSegment segment(points[i - 1], points[i], points[i + 1], points[i + 2]);
    // Pieces count from 1 because each segment begins where the last one ended. Five points with
    // 30 pieces make 61.
    for (int piece = 1; piece <= numPoint; ++piece) path.push_back(segment.At(float(piece) / float(numPoint)));
  }
  return path;
}

static float GetAim(vec2 from, vec2 to) { return glm::degrees(std::atan2(to.y - from.y, to.x - from.x)); }

std::vector<Trace> Chart::GenerateTrace(std::span<const vec2> points) {
  std::vector<Trace> trace;
  for (size_t i = 0; i < points.size(); ++i)
    trace.push_back({points[i], true, i + 1 < points.size() ? GetAim(points[i], points[i + 1]) : 0});
  return trace;
}
std::vector<Trace> Chart::GenerateRns(std::span<const vec2> points, int numPoint) {
  constexpr float between = 57.6f;  // two notes, across and up together
  std::vector<Trace> trace = GenerateTrace(Generate(points, numPoint));
  float way = 0;
  for (size_t i = 1; i < trace.size(); ++i) {
    const vec2 step = trace[i].position - trace[i - 1].position;
    way += std::abs(step.x) + std::abs(step.y);
    // With steps of 30 the second one reaches 60 and becomes a note. The count then starts from 0,
    // and the 2.4 too many are dropped.
    trace[i].isTraceNote = way >= between;
    if (trace[i].isTraceNote) way = 0;
  }
  // The last point has no next one to aim at, so it takes the direction before it. This needs two
  // points, hence numPoint of at least 1.
  trace.back().degree = trace[trace.size() - 2].degree;
  return trace;
}
}  // namespace Live
