// Turns the auxiliary bones in shoulders, elbows and wrists half as far as the arm, so that sleeves stay round, and
// lifts the epaulettes of uniforms from raised arms. It runs behind everything that moves arms: motions, their blends,
// and hands that reach for something.
#pragma once

#include <array>

#include "engine/engine.h"
#include "game/frame_order.h"
#include "game/framework/words.h"

namespace Live {
class FixSubBone : public Component {
  FIELDS_OF(FixSubBone, Component)

 public:
  static constexpr int frameOrder = FrameOrder::bones - 2;
  void Attach(const GameObject& body);  // while it still stands as it was made
  void LateUpdate() override;

 private:
  struct Joint {
    Ref<GameObject> bone, auxiliary;  // the auxiliary bone hangs from the other one
    vec3 way{0};                      // of the arm at rest, for a shoulder
  };
  static constexpr size_t kJoints = 3;  // of an arm
  std::array<Joint, 2 * kJoints> joints_;
  std::array<Ref<GameObject>, 2> epaulettes_;  // left, right
};
}  // namespace Live
