// The files of a live that are not on the device yet. They are downloaded before the player pays for it, so that
// nothing has to load during the song.
#pragma once

#include <functional>

#include "engine/task.h"
#include "game/data/session/in_game_live_parameter.h"

namespace Live::InGame::DownloadManager {
using namespace engine;

std::vector<std::string> MissingSounds(const std::string& cue);
std::vector<std::string> MissingFiles(const InGameLiveParameter& live, bool isDanceMode3D);
// `done` receives false when the song or the chart is still missing. All else can be done without.
void Download(const InGameLiveParameter& live, bool isDanceMode3D, Ref<Thing> asking,
              std::function<void(float share)> progress, std::function<void(bool isPlayable)> done);
// Loads dancers, dances and stage of the prepared live while the player still looks at the page before it, unless files
// are missing. They stay in memory as long as this page, so that the live finds them there.
Task LoadAhead(Ref<Component> page);
}  // namespace Live::InGame::DownloadManager
