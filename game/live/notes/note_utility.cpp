#include "game/live/notes/note_utility.h"

#include <cmath>

#include <glm/geometric.hpp>

namespace Live::InGame::NoteUtility {
vec2 GetNearLinePosition(vec2 current, vec2 begin, vec2 end) {
  const vec2 line = end - begin;
  const float square = glm::dot(line, line);
  return square > 0 ? begin + line * Clamp01(glm::dot(current - begin, line) / square) : begin;
}
bool IsIntersectLineCircle(vec2 lineStart, vec2 lineEnd, vec2 center, float radius) {
  return lineStart != lineEnd && glm::distance(center, GetNearLinePosition(center, lineStart, lineEnd)) <= radius;
}

static bool AreOnBothSides(vec2 a, vec2 b, vec2 from, vec2 to) {
  const vec2 line = to - from;
  const auto side = [&](vec2 p) { return line.x * (p.y - from.y) - line.y * (p.x - from.x); };
  return side(a) * side(b) < 0;
}
bool IsLineIntersect(vec2 p1, vec2 p2, vec2 p3, vec2 p4) {
  return AreOnBothSides(p1, p2, p3, p4) && AreOnBothSides(p3, p4, p1, p2);
}

bool IsFlickAngleValid(vec2 way, vec2 noteWay) {
  constexpr float leastCosine = 0.1736f;
  return glm::dot(way, noteWay) >= leastCosine * glm::length(way) * glm::length(noteWay);
}

Color GetRGBFromHSV(float h, float s, float v) {
  const auto part = [&](float shift) {
    const float place = std::fmod(shift + h * 6, 6.0f);
    return v * (1 - Clamp01(s) * Clamp01(std::min(place, 4 - place)));
  };
  return {part(5), part(3), part(1), 1};
}
}  // namespace Live::InGame::NoteUtility
