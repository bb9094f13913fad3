#include "game/app/flow/loading/loading_manager.h"

#include <algorithm>

namespace Live {
REGISTER(LoadingManager)

static std::vector<LoadingScreenType> ScreensOf(LoadingType type) {
  using Screen = LoadingScreenType;
  switch (type) {
    case LoadingType::Download: return {Screen::Progress};
    case LoadingType::SceneLoad: return {Screen::LoadingBg, Screen::SceneLoad, Screen::Loading};
    case LoadingType::SceneLoadSimple: return {Screen::LoadingBg, Screen::Loading};
    case LoadingType::Server:
    case LoadingType::Spinner: return {Screen::Spinner};
    case LoadingType::FirstDownload: return {Screen::FirstDownload, Screen::FirstDownloadProgress};
    case LoadingType::MultipleDownload: return {Screen::MultipleProgress};
    case LoadingType::WakeUpProcess: return {Screen::Loading};
    default: return {};
  }
}

void LoadingManager::SetActive(LoadingType type, bool isActive, LoadingProgress progress) {
  for (const LoadingScreenType wanted : ScreensOf(type)) {
    const auto isUsed = [&] {
      return std::ranges::any_of(users_, [&](const auto& user) { return user.first == wanted; });
    };
    const bool wasUsed = isUsed();
    if (isActive) users_.emplace(wanted, type);
    else users_.erase({wanted, type});
    for (const Ref<LoadingScreenBase>& screen : loadingScreens_) {
      if (screen->screenType != wanted) continue;
      if (isUsed() != wasUsed) screen->SetActiveScreen(!wasUsed);
      if (isUsed()) screen->SetProgressValue(progress);
    }
  }
}
void LoadingManager::DeactiveAll() {
  for (const int type : {1, 2, 3, 4, 5, 6, 7, 8, 9}) SetActive(LoadingType(type), false);
}
}  // namespace Live
