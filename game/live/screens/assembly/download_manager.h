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
void Download(const InGameLiveParameter& live, bool isDanceMode3D, Ref<Thing> owner,
              std::function<void(float share)> progress, std::function<void(bool isPlayable)> done);
// The sets in which developers download and delete files. Those that are not described here are empty.
enum class ResourceType {
  All,    // everything that the live in 3D has
  All2D,  // the same without dancers and stage
  DanceMotion,
  Bgm,  // the song
  MusicScore,
  Skill,
  TestCharacterModel,  // heads and costumes
  TestCharacterTexture,
};
std::vector<std::string> FilesOf(ResourceType type, const InGameLiveParameter& live);
// Deletes the files that nobody uses. `done` is always called, and only once.
void RemoveFiles(std::vector<std::string> files, std::function<void()> done);
inline void Remove(ResourceType type, const InGameLiveParameter& live, std::function<void()> done) {
  RemoveFiles(FilesOf(type, live), std::move(done));
}

// Loads dancers, dances and stage of the prepared live while the player still looks at the page before it, unless files
// are missing. They stay in memory as long as this page, so that the live finds them there.
Task LoadAhead(Ref<Component> page);
}  // namespace Live::InGame::DownloadManager
