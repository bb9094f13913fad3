// The files that a song needs for its preview, and for a live at any difficulty. Built-in files are never missing.
#pragma once

#include <functional>

#include "game/data/player/music_player_data.h"

namespace Live::MusicResources {
enum class CheckLocation { PlaySampleBgm = 1, MusicSelect, InGame };
NAMES(CheckLocation, PlaySampleBgm, MusicSelect, InGame)

std::vector<std::string> GetMissingAssetKeys(CheckLocation location, const MusicPlayerData& music);
bool IsDownloadedResources(CheckLocation location, const MusicPlayerData& music);
// Downloads missing files behind the loading screen of songs. `finished` receives false if the player gave up.
void DownloadResources(CheckLocation location, const MusicPlayerData& music,
                       std::function<void(bool isThere)> finished);
}  // namespace Live::MusicResources
