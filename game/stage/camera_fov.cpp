#include "game/stage/camera_fov.h"

#include <algorithm>
#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace Live::CameraFov {
float FitToScreen(float fieldOfView, vec2 screen) {
  const float across = std::tan(glm::radians(fieldOfView) / 2) * 16 / 9;
  return 2 * glm::degrees(std::atan(across * screen.y / std::max(screen.x, 1.0f)));
}

float FitHeads(float fieldOfView, std::span<const vec3> heads) {
  float widest = glm::radians(fieldOfView) / 2;
  for (const vec3& head : heads) {
    const float distance = glm::length(vec2(head.y, head.z));
    if (head.z > -2 * kHeadRadius || distance <= kHeadRadius) continue;
    widest = std::max(widest, std::atan2(std::abs(head.y), -head.z) + std::asin(kHeadRadius / distance));
  }
  return 2 * glm::degrees(widest);
}
}  // namespace Live::CameraFov
