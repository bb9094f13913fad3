// The id of the player that support asks for.
#include "engine/machine.h"
#include "game/data/session/data_manager.h"

namespace Live {
ACTION(GetReadableCustomerId, std::string& customerId) { customerId = DataManager::Instance()->ReadableCustomerId(); }
}  // namespace Live
