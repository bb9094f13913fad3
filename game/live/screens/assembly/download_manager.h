// The files of a live, its result and a game over. They are downloaded before the player pays, and nothing is later.
#pragma once

#include <functional>

#include "engine/task.h"
#include "game/data/session/in_game_live_parameter.h"

namespace Live::InGame::DownloadManager {
using namespace engine;

// Only the events of the song tell what it shows on its stage: StageManager::Keys.
std::vector<std::string> FilesOf(const InGameLiveParameter& live, bool isDanceMode3D);
using Progress = std::function<void(float share)>;
// Downloads those that are missing.
Task Fetch(std::vector<std::string> keys, Ref<Thing> owner, Progress progress = nullptr);
Task Download(InGameLiveParameter live, bool isDanceMode3D, Ref<Thing> owner, Progress progress = nullptr);
bool IsPlayable(const InGameLiveParameter& live);  // song and chart are there; all else can be done without

// The sets in which developers download and delete files. Those that are not described here are empty.
enum class ResourceType {
  All,    // a live in 3D
  All2D,  // one in front of a flat picture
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
