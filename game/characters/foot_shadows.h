// Soft shadows below the feet of a character.
#pragma once

#include "game/characters/floor_mark.h"
#include "game/frame_order.h"

namespace Live {
class FootShadows : public Component {
  FIELDS_OF(FootShadows, Component)

 public:
  static constexpr int frameOrder = FrameOrder::faces;
  void Attach(const GameObject& body);
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  Ref<MeshRenderer> body_;
  Ref<GameObject> feet_[2];
  Ref<FloorMark> marks_[2];
};
}  // namespace Live
