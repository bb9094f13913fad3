// Turns a head to the target of its eyes, as far as a neck can. It adds to the motion of the body.
#pragma once

#include "game/characters/facial/eye_controller.h"

namespace Live {
class LookAt : public Component {
  FIELDS_OF(LookAt, Component)

 public:
  static constexpr int frameOrder = FrameOrder::bones - 1;  // before the head takes the place of the body's
  void Attach(const GameObject& body, Ref<EyeController> eyes);
  bool isOn = false;  // follows the eyes
  // Looks at a point of an object instead. Weight 0 lets go again.
  void Follow(Ref<GameObject> target, const vec3& point, float endWeight, float duration);
  void LateUpdate() override;

 private:
  Ref<EyeController> eyes_;
  std::optional<vec3> Target() const;
  Ref<GameObject> neck_, head_, target_;
  vec3 point_{0};
  vec3 direction_{0};  // where the head points now
  float weight_ = 0, endWeight_ = 1, seconds_ = 0.5f;
};
}  // namespace Live
