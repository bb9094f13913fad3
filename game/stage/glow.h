// A bloom effect for lights and screens. Shaders write the intensity of the glow into alpha, so faces and clothes stay
// sharp.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class Glow : public Component {
  FIELDS_OF(Glow, Component, strength_)

 public:
  void Awake() override;
  void Update() override;  // the textures follow the size of the screen and the chosen quality

 private:
  void Finish();
  float strength_ = 0.8f;
  Ref<Camera> camera_;
  Own<Texture> picture_, light_, blurred_;
  Own<Material> blur_, finish_;
  int quality_ = -1;
};
}  // namespace Live
