#include "game/live/screens/assembly/download_manager_debug.h"

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/session.h"
#include "game/resources/loading/resource_manager.h"

namespace Live::InGame {
REGISTER(DownloadManagerDebug)

// The files of a song in one of its difficulties, with the dancers of the present live.
static std::vector<std::string> FilesOfSong(DownloadManager::ResourceType type, int musicId) {
  const auto* const play = MasterDataDatabase::FetchOne<&MasterLivePlay::MusicId>(musicId);
  if (!Assert(play, "there is no song {0}", musicId)) return {};
  InGameLiveParameter live = Session<InGameLiveParameter>();
  live.SetMusicDataByMasterLivePlay(*play);
  return DownloadManager::FilesOf(type, live);
}

void DownloadManagerDebug::DownloadTest(std::vector<std::string> files, Callback callback) {
  VX::VX_ResourceManager::Instance()->Downloads(std::move(files), this, {.finished = [=](const auto&) {
                                                  if (callback) callback();
                                                }});
}
void DownloadManagerDebug::DownloadInGame(Type type, Callback callback) {
  DownloadTest(FilesOfSong(type, MusicIndex), std::move(callback));
}
void DownloadManagerDebug::RemoveInGame(Type type, Callback callback) {
  DeleteTest(FilesOfSong(type, MusicIndex));
  if (callback) callback();
}
void DownloadManagerDebug::DownloadInGameMotionAll(Callback callback) {
  std::vector<std::string> files;
  for (const MasterMusic& song : MasterDataDatabase::FetchAll<MasterMusic>())
    for (std::string& key : FilesOfSong(Type::All, song.MusicId)) files.push_back(std::move(key));
  DownloadTest(std::move(files), std::move(callback));
}
}  // namespace Live::InGame
