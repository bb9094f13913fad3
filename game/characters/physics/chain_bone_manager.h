// Moves everything that swings on a character. It moves in those frames in which `isExecuteUpdate` was set: the manager
// of the characters sets it in every frame, unless they are paused.
#pragma once

#include "game/characters/physics/hair.h"
#include "game/frame_order.h"

namespace Live {
class ChainBoneManager : public Component {
  FIELDS_OF(ChainBoneManager, Component)

 public:
  static constexpr int frameOrder = FrameOrder::chainBones;
  bool isExecuteUpdate = true;
  void AutoSetUp(const GameObject& head, const GameObject& body);  // finds what swings by the names of the bones
  void ResetRotation() { hasJumped_ = true; }  // for a body that has jumped to another place or pose
  void LateUpdate() override;

 private:
  Hair hair_;
  bool hasJumped_ = true;
};
}  // namespace Live
