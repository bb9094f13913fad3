// Shows what the server client has to tell, in the game's own dialogs.
#pragma once

#include "game/api/api_host.h"

namespace Live {
ApiHost& ApiDialogs();
}  // namespace Live
