// The lens of a camera that a song moves: the motion keeps it in the scale of the object above.
#pragma once

#include "engine/camera.h"

namespace Gallery {
using namespace engine;

class SongCamera : public Component {
  FIELDS_OF(SongCamera, Component)

 public:
  void LateUpdate() override;
};
}  // namespace Gallery
