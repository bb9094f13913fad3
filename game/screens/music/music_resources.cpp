#include "game/screens/music/music_resources.h"

#include <cstdlib>

#include "game/app/flow/game_system.h"
#include "game/characters/live_characters.h"
#include "game/data/master/queries/songs.h"
#include "game/live/screens/assembly/download_manager.h"
#include "game/sound/sound_manager.h"
#include "game/stage/stage_files.h"

namespace Live::MusicResources {
std::vector<std::string> GetMissingAssetKeys(CheckLocation location, const MusicPlayerData& music) {
  const MasterMusic* const song = music.MasterMusic();
  if (!song) return {};
  std::vector<std::string> keys = SoundManager::KeysOfCue("dance_" + song->MusicResource);
  const auto add = [&](const std::vector<std::string>& more) { keys.insert(keys.end(), more.begin(), more.end()); };
  if (location == CheckLocation::MusicSelect) {
    const int dance = std::atoi(song->DanceResource.c_str());
    add(LiveCharacters::MotionKeys(dance));
    add(StageFiles::Keys(0, dance));
  }
  if (location == CheckLocation::InGame)
    for (const MasterLivePlay* const play : MasterLivePlayUtility::FetchAllSameMusicId(song->MusicId)) {
      InGameLiveParameter live;
      live.SetMusicDataByMasterLivePlay(*play);
      add(InGame::DownloadManager::FilesOf(live, true));
    }
  return VX::VX_ResourceManager::Instance()->Missing(keys);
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
