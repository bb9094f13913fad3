// Shows the dancers in the floor of the stage. Stands on the camera that sees them.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class PolishedFloor : public Component {
  FIELDS_OF(PolishedFloor, Component, strength_)

 public:
  void Start() override;

 private:
  void Draw();
  float strength_ = 0.2f;
  struct Mirrored {
    Ref<MeshRenderer> renderer;
    Own<Material> material;  // for its first part; faces are too high up to be seen
  };
  std::vector<Mirrored> all_;
};
}  // namespace Live
