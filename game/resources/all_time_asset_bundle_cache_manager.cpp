#include "game/resources/all_time_asset_bundle_cache_manager.h"

namespace VX {
REGISTER(AllTimeAssetBundleCacheObject)
REGISTER(AllTimeAssetBundleCacheManager)

void AllTimeAssetBundleCacheObject::Start() {
  isStarted = true;
  Object()->SetActive(false);
}

void AllTimeAssetBundleCacheManager::OnInitialize() { StartTask(CheckLoadAll()); }
Task AllTimeAssetBundleCacheManager::CheckLoadAll() {
  for (const auto& child : Object()->GetAllBelow<AllTimeAssetBundleCacheObject>(Search::All))
    while (child && !child->isStarted) {
      child->Object()->SetActive(true);
      co_await NextFrame();
    }
  allComplete = true;
}
}  // namespace VX
