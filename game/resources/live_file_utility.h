#pragma once

#include "engine/files.h"
#include "game/framework/words.h"

namespace Live::LIVE_FileUtility {
// What this game keeps on the device: lists, downloads, the master data, the save.
inline std::string LivePersistentDataPath() { return Files::Saved("live"); }
}  // namespace Live::LIVE_FileUtility
