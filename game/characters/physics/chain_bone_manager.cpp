#include "game/characters/physics/chain_bone_manager.h"

namespace Live {
REGISTER(ChainBoneManager)

void ChainBoneManager::AutoSetUp(const GameObject& head, const GameObject& body) {
  hair_ = {};
  hair_.Attach(head, body);
}
void ChainBoneManager::LateUpdate() {
  if (std::exchange(isExecuteUpdate, false)) hair_.Update(std::exchange(hasJumped_, false));
}
}  // namespace Live
