// Fits a canvas that stands in the world to the whole picture of its camera.
#pragma once

#include <glm/common.hpp>

#include "engine/camera.h"

namespace Live::Resolution {
using namespace engine;

// `screenSize` is the size of the canvas in its own units.
inline void ResolutionCanvas(GameObject& canvas, const Camera& camera, vec2 screenSize) {
  const float away = -(camera.View() * vec4(canvas.Position(), 1)).z;
  const vec3 picture = camera.ToWorld({camera.Size(), away}) - camera.ToWorld({0, 0, away});
  canvas.size = screenSize;
  canvas.localScale = vec3(glm::abs(vec2(picture)) / screenSize, 1);
}
}  // namespace Live::Resolution
