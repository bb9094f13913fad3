#pragma once

#include "engine/files.h"
#include "game/framework/words.h"

namespace Live::LIVE_FileUtility {
constexpr const char* CurrentServerName() { return "qvrkn"; }  // of the game's server; its data have a folder each
// What this game keeps on the device: lists, downloads, the master data, the save.
inline std::string LivePersistentDataPath() { return Files::Saved(CurrentServerName()); }
}  // namespace Live::LIVE_FileUtility
