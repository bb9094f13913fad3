// A camera that a song moves: the motion keeps its lens in the scale of the object above. Who slips is followed from
// nearby instead.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class SongCamera : public Component {
  FIELDS_OF(SongCamera, Component)

 public:
  static constexpr int lateOrder = -10;  // eyes look at it
  void Start() override;
  void LateUpdate() override;

 private:
  float Follow(const GameObject& hips, double since);
  std::vector<Ref<GameObject>> hips_;  // of the dancers, by their places
  quat turn_{};                        // as it hangs on what the song moves
};
}  // namespace Live
