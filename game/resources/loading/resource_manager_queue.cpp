#include "game/resources/loading/resource_manager_queue.h"

#include <algorithm>

#include "engine/log.h"
#include "game/framework/crypt/hash_misc.h"

namespace VX {
void VX_ResourceManagerQueue::Step() try {
  if (!isBegun_) work_ = Work();
  isBegun_ = true;
  if (work_) work_.Step();
} catch (...) {
  LogException("a request for " + assetKey);
  GiveUp();
}
void VX_ResourceManagerQueue::GiveUp() {
  BeginAnew();
  isBegun_ = true;
}
void VX_ResourceManagerQueue::BeginAnew() {
  work_.End();
  isBegun_ = isHeldUp = false;
  path.clear();
  file = nullptr;
  error = {};
}

VX_ResourceManagerQueue::Counts VX_ResourceManagerQueue::Count() {
  Counts counts;
  for (const auto& request : VX_ResourceManager::Instance()->requests_)
    if (request->IsBegun() && !request->IsOver()) ++(request->file ? counts.loading : counts.preparing);
  return counts;
}
void VX_ResourceManagerQueue::CancelAll() {
  const Ref<VX_ResourceManager> manager = VX_ResourceManager::Instance();
  for (const auto& request : std::exchange(manager->requests_, {})) {
    request->GiveUp();
    manager->Answer(request);
  }
  manager->TellProgress();
}

// A file is downloaded only once, even if several requests need it. The others wait until it is on the device.
namespace {
std::vector<std::string> fetched;  // the asset keys of running downloads
struct Fetching {
  explicit Fetching(std::string assetKey) : assetKey(std::move(assetKey)) { fetched.push_back(this->assetKey); }
  ~Fetching() { std::erase(fetched, assetKey); }
  Fetching(const Fetching&) = delete;
  const std::string assetKey;
};
}  // namespace

Task VX_ResourceManagerQueue::Work() {
  const auto manager = VX_ResourceManager::Instance();
  const auto logic = manager->Logic();
  if (!Assert(logic, "logic is null. assetKey : {0}", assetKey)) co_return;
  const ServerAssetData* const listed = logic->GetServerAssetData(assetKey);
  if (!Assert(listed, "the server has no asset {0}", assetKey)) co_return;
  const ServerAssetData server = *listed;

  // The second attempt replaces a file on the device that is damaged or missing.
  for (int i = 0; i < 2; ++i) {
    co_await Until([&] {
      return std::ranges::find(fetched, assetKey) == fetched.end() &&
             (int(fetched.size()) < logic->downloadsAtOnce || manager->ExistsAsset(assetKey));
    });
    if (!manager->ExistsAsset(assetKey)) {
      const Fetching now(assetKey);
      if (manager->isAllThere && !isDecoration) LogError("{0} is downloaded while somebody plays", assetKey);
      Answer<DownloadError> end;
      co_await logic->GetServerFileAndUpdateLocalAssetData(server, end, [this](int64_t received, int64_t total) {
        if (progress && dependant) progress(received, total);
      });
      error = co_await end;
      if (!error.text.empty()) co_return;
    }
    path = logic->GetLocalFilePath(assetKey);
    if (downloaded) {
      Answer<bool> isValid;
      co_await logic->ValidFile(server, isValid);
      if (co_await isValid) co_return;
    } else {
      file = VX_AssetBundleManager::Instance()->Open(path, Checked(server.hash));
      if (leavesAtOnce) file->releaseOrder = VX_AssetBundleLoader::leavesAtOnce;
      co_await Until([this] { return !file->isLoading; });
      if (file->bundle) co_return;
      file = nullptr;
    }
    path.clear();
    logic->RemoveLocalAssetData(assetKey);
  }
}

// Checks the hash of the stored bytes before they are converted.
Bundle::Decode VX_ResourceManagerQueue::Checked(std::string hash) const {
  const auto logic = VX_ResourceManager::Instance()->Logic();
  return [hash = std::move(hash),
          convert = isPicture ? logic->ConvertTexture() : logic->ConvertBundle()](std::string stored) {
    if (Common::HashMisc::StrHash(Common::HashMisc::Algorithm::SHA1, stored) != hash) Fail("it is damaged");
    return convert(std::move(stored));
  };
}
}  // namespace VX
