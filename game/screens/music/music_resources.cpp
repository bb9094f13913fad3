#include "game/screens/music/music_resources.h"

#include <cstdlib>

#include "game/app/flow/game_system.h"
#include "game/characters/live_characters.h"
#include "game/data/master/queries/songs.h"
#include "game/live/data/data_sources.h"
#include "game/live/screens/assembly/download_manager.h"

namespace Live::MusicResources {
std::vector<std::string> GetMissingAssetKeys(CheckLocation location, const MusicPlayerData& music) {
  const MasterMusic* const song = music.MasterMusic();
  if (!song) return {};
  std::vector<std::string> keys = InGame::DownloadManager::MissingSounds("dance_" + song->MusicResource);
  if (location == CheckLocation::PlaySampleBgm) return keys;

  DataSources::LiveFiles files{.danceId = std::atoi(song->DanceResource.c_str()), .attribute = song->Attribute};
  for (std::string& key : LiveCharacters::MissingMotions(files.danceId)) keys.push_back(std::move(key));
  if (location == CheckLocation::MusicSelect) return keys;

  const auto add = [&] {
    for (std::string& key : DataSources::MissingFiles(files)) keys.push_back(std::move(key));
  };
  add();
  files.danceId = 0;
  for (const MasterLivePlay* const live : MasterLivePlayUtility::FetchAllSameMusicId(song->MusicId)) {
    if (DifficultyType(live->Difficulty) == DifficultyType::MusicVideo) continue;
    files.scoreName = live->MusicScoreResource;
    add();
  }
  return keys;
}
bool IsDownloadedResources(CheckLocation location, const MusicPlayerData& music) {
  return GetMissingAssetKeys(location, music).empty();
}
void DownloadResources(CheckLocation location, const MusicPlayerData& music,
                       std::function<void(bool isThere)> finished) {
  GameSystem::Instance()->LoadingManager()->DownloadSong(music.MusicId, GetMissingAssetKeys(location, music),
                                                         std::move(finished));
}
}  // namespace Live::MusicResources
