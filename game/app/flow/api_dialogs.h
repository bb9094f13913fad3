// The dialogs with which the server client reports errors and asks the player to retry.
#pragma once

#include "game/api/api_host.h"

namespace Live {
ApiHost& ApiDialogs();
}  // namespace Live
