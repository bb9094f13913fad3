// Downloads and deletes whole songs, for developers who try what a new device does. A scene can have one.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/live/screens/assembly/download_manager.h"

namespace Live::InGame {
class DownloadManagerDebug : public InstantBehaviour<DownloadManagerDebug> {
  FIELDS_OF(DownloadManagerDebug, InstantBehaviour<DownloadManagerDebug>, MusicIndex)

 public:
  using Type = DownloadManager::ResourceType;
  using Callback = std::function<void()>;
  int MusicIndex = 1;  // the number of the song

  void DownloadTest(std::vector<std::string> files, Callback callback = nullptr);
  void DeleteTest(std::vector<std::string> files) {
    DownloadManager::RemoveFiles(std::move(files), [] {});
  }
  void DownloadInGame(Type type, Callback callback = nullptr);
  void DownloadInGameAll() { DownloadInGame(Type::All); }
  void RemoveInGame(Type type, Callback callback = nullptr);
  void RemoveOneSetForDebug() { RemoveInGame(Type::All); }
  void RemoveBgmForDebug() { RemoveInGame(Type::Bgm); }
  void DownloadInGameMotionAll(Callback callback = nullptr);  // all songs
};
}  // namespace Live::InGame
