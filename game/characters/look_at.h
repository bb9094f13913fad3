// Turns a head to what its eyes look at, as far as a neck can. It adds to the motion of the body.
#pragma once

#include "game/characters/facial/eye_controller.h"

namespace Live {
class LookAt : public Component {
  FIELDS_OF(LookAt, Component)

 public:
  static constexpr int frameOrder = FrameOrder::bones - 1;  // before the head takes the place of the body's
  void Attach(const GameObject& body, Ref<EyeController> eyes);
  bool isOn = false;
  void LateUpdate() override;

 private:
  Ref<EyeController> eyes_;
  Ref<GameObject> neck_, head_;
  vec3 direction_{0};  // where the head points now
  float weight_ = 0;
};
}  // namespace Live
