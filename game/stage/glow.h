// Lets lights and screens of a camera's picture shine a little beyond their edges. What shines says the alpha of its
// shader, so faces and clothes stay as crisp as they are.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class Glow : public Component {
  FIELDS_OF(Glow, Component, strength_)

 public:
  void Awake() override;
  void Update() override;  // the picture follows the screen's size and the quality that the player has chosen

 private:
  void Finish();
  float strength_ = 0.8f;
  Ref<Camera> camera_;
  Own<Texture> picture_, light_, blurred_;
  Own<Material> blur_, finish_;
  int quality_ = -1;
};
}  // namespace Live
