// The versions of the server's files.
#pragma once

#include <functional>
#include <optional>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
// The keys are parts of addresses. A different hash means that the list or the master data has changed.
struct ServerKeys {
  std::string resourceDataKey, resourceDataHash, masterDataKey, masterDataHash;
  FIELDS(ServerKeys, resourceDataKey, resourceDataHash, masterDataKey, masterDataHash)
};
// For callers without a login, whose answer contains the same keys. None when the server cannot be reached.
void AskForServerKeys(Ref<Thing> owner, std::function<void(std::optional<ServerKeys>)> done);
}  // namespace Live
