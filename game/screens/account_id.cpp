#include "game/screens/account_id.h"

#include "engine/device.h"
#include "engine/machine.h"
#include "game/app/flow/game_system.h"
#include "game/data/master/master_text.h"
#include "game/data/session/saved_player.h"
#include "game/data/texts/message_manager.h"

namespace Live {
void AccountId::Copy() {
  Device::Copy(SavedPlayer::CustomerId());
  GameSystem::Instance()->NotificationBar()->Notify({TextOf("Account.Copied")});
}
ACTION(CopyAccountId) { AccountId::Copy(); }

// Adds a digit to an id that the player types, or takes the last one away when the digit is -1.
ACTION(TypeAccountId, const std::string& id, int digit, std::string& typed, std::string& readable) {
  constexpr size_t longest = 10;
  typed = id;
  if (digit < 0 && !typed.empty()) typed.pop_back();
  if (digit >= 0 && typed.size() < longest) typed += std::to_string(digit);
  readable = SavedPlayer::InGroups(typed);
}
}  // namespace Live
