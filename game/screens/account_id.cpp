#include "game/screens/account_id.h"

#include "engine/device.h"
#include "engine/machine.h"
#include "game/app/flow/game_system.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"

namespace Live {
void AccountId::Copy() {
  Device::Copy(DataManager::Instance()->CustomerId());
  GameSystem::Instance()->NotificationBar()->Notify({MessageManager::Instance()->GetRawMessage("Account.Copied")});
}
ACTION(CopyAccountId) { AccountId::Copy(); }
}  // namespace Live
