#pragma once

#include "engine/files.h"
#include "game/framework/words.h"

namespace Live::LIVE_FileUtility {
constexpr const char* CurrentServerName() { return "qvrkn"; }  // the data of each server have their own folder
// The folder for everything that the game keeps on the device: file lists, downloads, master data and saves.
inline std::string LivePersistentDataPath() { return Files::Saved(CurrentServerName()); }
}  // namespace Live::LIVE_FileUtility
