// What the server has at present.
#pragma once

#include <functional>
#include <optional>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
// The keys are parts of its addresses; another hash means that a list has changed.
struct ServerKeys {
  std::string resourceDataKey, resourceDataHash, masterDataKey, masterDataHash;
  FIELDS(ServerKeys, resourceDataKey, resourceDataHash, masterDataKey, masterDataHash)
};
// For who has not logged in, which tells them too. None when the server cannot be reached.
void AskForServerKeys(Ref<Thing> asking, std::function<void(std::optional<ServerKeys>)> done);
}  // namespace Live
