#include "game/characters/body/bone_controller.h"

#include "engine/rotation.h"

namespace Live {
REGISTER(BoneController)

void BoneController::Attach(const GameObject& head, const GameObject& body) {
  constexpr const char* bones[] = {"Hips", "Spine", "Spine1", "Spine2", "Neck", "Head"};
  spine_.clear();
  for (const char* bone : bones)
    if (const Pair pair{body.GetBelow(bone), head.GetBelow(bone)}; pair.from && pair.to) spine_.push_back(pair);
  neck_ = {body.GetBelow("Neck"), head.GetBelow("Neck")};
}

void BoneController::LateUpdate() {
  for (const auto& [from, to] : spine_) {
    if (!from || !to) return;
    to->localPosition = from->localPosition;
    to->SetLocalRotation(from->LocalRotation());
  }
  if (neck_.from && neck_.to) neck_.to->SetPosition(neck_.from->Position());
}
}  // namespace Live
