// The files of a live that are not on the device yet. They are downloaded before the player pays for it, so that
// nothing has to load during the song.
#pragma once

#include "game/data/session/in_game_live_parameter.h"

namespace Live::InGame::DownloadManager {
std::vector<std::string> MissingSounds(const std::string& cue);
std::vector<std::string> MissingFiles(const InGameLiveParameter& live, bool isDanceMode3D);
bool IsPlayable(const InGameLiveParameter& live);  // its song and its chart are there; all else can be done without
}  // namespace Live::InGame::DownloadManager
