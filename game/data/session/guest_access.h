// The server's files without a login, for the gallery. A login asks for the same versions, and then downloads the same.
#pragma once

#include "engine/engine.h"
#include "game/framework/words.h"

namespace Live::GuestAccess {
// Tells the session the versions of the files, and downloads their list. `done` receives false when the server or its
// list cannot be reached.
void Connect(Ref<Component> owner, std::function<void(bool isThere)> done);
// Connects, and then downloads the master data, the texts and the table of devices.
void BringUpToDate(Ref<Component> owner, std::function<void(bool isUpToDate)> done);
}  // namespace Live::GuestAccess
