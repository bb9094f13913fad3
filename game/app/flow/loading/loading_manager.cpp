#include "game/app/flow/loading/loading_manager.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "game/app/flow/loading/download_screens.h"
#include "game/app/flow/loading/slow_download.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"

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
    case LoadingType::FirstDownload: return {Screen::FirstDownload};
    case LoadingType::MultipleDownload: return {Screen::MultipleProgress};
    case LoadingType::WakeUpProcess: return {Screen::Loading};
    default: return {};
  }
}

bool LoadingManager::IsUsed(LoadingScreenType screen) const {
  return std::ranges::any_of(users_, [&](const auto& user) { return user.first == screen; });
}
Ref<LoadingScreenBase> LoadingManager::GetLoadingScreenByType(LoadingScreenType type) const {
  const auto found = std::ranges::find(loadingScreens_, type, [](const auto& screen) { return screen->screenType; });
  if (!Assert(found != loadingScreens_.end(), "findScreen is null. <LoadingScreenType>:{0}", NameOf(type)))
    return nullptr;
  return *found;
}
void LoadingManager::SetActive(LoadingType type, bool isActive, LoadingProgress progress) {
  for (const LoadingScreenType wanted : ScreensOf(type)) {
    const bool wasUsed = IsUsed(wanted);
    if (isActive) users_.emplace(wanted, type);
    else users_.erase({wanted, type});
    const Ref<LoadingScreenBase> screen = GetLoadingScreenByType(wanted);
    if (!screen) continue;
    if (IsUsed(wanted) != wasUsed) screen->SetActiveScreen(!wasUsed);
    if (IsUsed(wanted)) screen->SetProgressValue(progress);
  }
}
void LoadingManager::DeactiveAll() {
  for (const auto& [screen, type] : std::set(users_)) SetActive(type, false);
}

// ---- downloads

namespace {
struct Bytes {
  struct File {
    int64_t size = 0, received = 0;
  };
  std::unordered_map<std::string, File> files;  // by asset key
  int64_t all = 0, received = 0;

  void Receive(const std::string& key, int64_t count) {
    const auto file = files.find(key);
    if (file == files.end()) return;
    received -= std::exchange(file->second.received, std::min(count, file->second.size));
    received += file->second.received;
  }
};
}  // namespace
void LoadingManager::MultipleDownload(std::vector<std::string> assetKeys, std::function<void(bool isThere)> finished,
                                      std::function<LoadingType()> type) {
  const auto bytes = std::make_shared<Bytes>();
  const auto shown = std::make_shared<LoadingType>(LoadingType::NONE);
  const auto show = [=, this](LoadingProgress progress) {
    const LoadingType before = std::exchange(*shown, type());
    if (before != *shown) SetActive(before, false);
    SetActive(*shown, true, progress);
  };
  const Ref<GameObject> download = GameObject::Make("Download", Object());  // all requests end with it
  const auto finish = [=, this](bool isThere) {
    if (!download) return;
    download->Destroy();
    SetActive(*shown, false);
    if (finished) finished(isThere);
  };
  const auto watch = [=]() -> Task {
    SlowDownload slow;
    // In front of a film there is only a line, and nobody waits.
    co_await Until([&] { return !download || (type() != LoadingType::Download && slow.IsGivenUp()); });
    finish(VX::VX_ResourceManager::Instance()->AreHere(assetKeys));  // what came with the program may do
  };
  const auto begin = [=, this](const std::vector<std::string>& keys) {
    for (const std::string& key : keys)
      if (const auto* const file = ServerFileManager::Instance()->GetData(key)) {
        bytes->files[key].size = file->size;
        bytes->all += file->size;
      }
    if (keys.empty()) return;
    show({0, bytes->all, 0, int(keys.size())});
    StartTask(watch);
  };
  const auto progress = [=](const VX::VX_ResourceManager::DownloadsProgress& now) {
    if (now.failed) return finish(false);
    bytes->Receive(now.assetKey, now.path.empty() ? now.received : bytes->all);
    show({bytes->received, bytes->all, now.finished, now.count});
  };
  const auto end = [=](const std::vector<std::string>& failedKeys) { finish(failedKeys.empty()); };
  VX::VX_ResourceManager::Instance()->Downloads(std::move(assetKeys), download,
                                                {.targets = begin, .progress = progress, .finished = end});
}
void LoadingManager::DownloadSong(int musicId, std::vector<std::string> assetKeys,
                                  std::function<void(bool isThere)> finished) {
  const Ref<MultipleProgressScreen> screen = FindScreen<MultipleProgressScreen>();
  screen->musicId = musicId;
  MultipleDownload(std::move(assetKeys), [=](bool isThere) {
    screen->musicId = 0;
    if (finished) finished(isThere);
  });
}
}  // namespace Live
