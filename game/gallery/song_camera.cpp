#include "game/gallery/song_camera.h"

#include <glm/trigonometric.hpp>

namespace Gallery {
REGISTER(SongCamera)

// The angle is meant for 16 : 9. A narrower picture grows upwards, so that nobody is cut off at the sides.
void SongCamera::LateUpdate() {
  const Ref<Camera> camera = Object()->Get<Camera>();
  const vec2 size = camera->Size();
  const float narrower = std::max(1.0f, 16 / 9.0f * size.y / size.x);
  const float half = glm::radians(Object()->Parent()->localScale.z) / 2;
  camera->fieldOfView = glm::degrees(2 * std::atan(std::tan(half) * narrower));
}
}  // namespace Gallery
