// Shows loading screens while the game is busy. Each reason has its screens, and a screen stays visible while at least
// one reason needs it:
//
//   GameSystem::Instance()->LoadingManager()->SetActive(LoadingType::Server, true);
#pragma once

#include <set>

#include "game/app/flow/loading/loading_screens.h"

namespace Live {
enum class LoadingType {
  NONE,
  WakeUpProcess,
  Download,
  MultipleDownload,
  Server,
  SceneLoad,
  AssetLoad,
  FirstDownload,
  Spinner,
  SceneLoadSimple,
};
NAMES(LoadingType, NONE, WakeUpProcess, Download, MultipleDownload, Server, SceneLoad, AssetLoad, FirstDownload,
      Spinner, SceneLoadSimple)

class LoadingManager : public Component {
  FIELDS_OF(LoadingManager, Component, loadingScreens_)

 public:
  void SetActive(LoadingType type, bool isActive, LoadingProgress progress = {});
  void DeactiveAll();
  bool IsUsed(LoadingScreenType screen) const;
  Ref<LoadingScreenBase> GetLoadingScreenByType(LoadingScreenType type) const;
  template <class T> Ref<T> FindScreen() const {
    for (const Ref<LoadingScreenBase>& screen : loadingScreens_)
      if (const Ref<T> found = screen.As<T>()) return found;
    return nullptr;
  }

  // Downloads missing and outdated files, behind the screens of `type`. `finished` receives false when the player
  // gives up a file, or stops because hardly anything comes, unless the program's own files do in place of it. Either
  // ends the whole download. It is called at once, without any screen, when nothing is missing.
  void MultipleDownload(std::vector<std::string> assetKeys, std::function<void(bool isThere)> finished,
                        LoadingType type = LoadingType::MultipleDownload) {
    MultipleDownload(std::move(assetKeys), std::move(finished), [=] { return type; });
  }
  // `type` may change on the way.
  void MultipleDownload(std::vector<std::string> assetKeys, std::function<void(bool isThere)> finished,
                        std::function<LoadingType()> type);
  void DownloadSong(int musicId, std::vector<std::string> assetKeys, std::function<void(bool isThere)> finished);

 private:
  std::vector<Ref<LoadingScreenBase>> loadingScreens_;
  std::set<std::pair<LoadingScreenType, LoadingType>> users_;  // the reasons for which each screen is visible
};
}  // namespace Live
