// Puts the head on the body. The two are models with a spine each, and motions only move that of the body.
#pragma once

#include "engine/engine.h"
#include "game/frame_order.h"
#include "game/framework/words.h"

namespace Live {
class BoneController : public Component {
  FIELDS_OF(BoneController, Component)

 public:
  static constexpr int frameOrder = FrameOrder::bones;
  void Attach(const GameObject& head, const GameObject& body);
  void LateUpdate() override;

 private:
  struct Pair {
    Ref<GameObject> from, to;
  };
  std::vector<Pair> spine_;
  Pair neck_;  // stays in its place when head and body are of different sizes
};
}  // namespace Live
