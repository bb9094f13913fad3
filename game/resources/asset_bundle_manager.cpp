#include "game/resources/asset_bundle_manager.h"

#include <algorithm>
#include <filesystem>

#include "engine/files.h"
#include "engine/loading_time.h"
#include "game/resources/loading/resource_manager.h"

namespace VX {
static int64_t SizeOf(const std::string& path) {
  std::error_code missing;
  const auto size = std::filesystem::file_size(path, missing);
  return missing ? 0 : int64_t(size);
}
VX_AssetBundleLoader::VX_AssetBundleLoader(std::string itsPath, Bundle::Decode decode)
    : path(std::move(itsPath)), fileSize(SizeOf(path)) {
  const auto take = [this](Ref<Bundle> read) {
    bundle = read;
    isLoading = false;
    if (bundle) assetSize_ = int64_t(bundle->Size());
  };
  use_ = Bundle::Open(path, this, take, std::move(decode));
}
bool VX_AssetBundleLoader::IsBuiltIn() const { return path.starts_with(Files::BuiltIn("")); }
int64_t VX_AssetBundleLoader::UseMemoryAboutByte() const {
  return assetSize_ > fileSize ? assetSize_ : fileSize * 3 / 2;
}
Ref<VX_SpriteContainer> VX_AssetBundleLoader::Sprites(std::string_view name) {
  const bool isFolder = !name.empty() && IsBuiltIn();
  const Ref<Sprite> only = isFolder ? bundle->Get<Sprite>(name) : nullptr;
  Own<VX_SpriteContainer>& sprites = sprites_[only ? only->name : std::string()];
  if (!sprites) sprites = VX_SpriteContainer::Of(*bundle, only);
  return sprites;
}

VX_AssetBundleManager::Loader VX_AssetBundleManager::GetLoader(const std::string& path) const {
  const auto found = std::ranges::find(files_, path, [](const Loader& file) { return file->path; });
  return found == files_.end() ? nullptr : *found;
}
VX_AssetBundleManager::Loader VX_AssetBundleManager::Open(const std::string& path, Bundle::Decode decode) {
  std::erase_if(files_, [](const Loader& file) { return !file->isLoading && !file->bundle; });  // could not be read
  Loader file = GetLoader(path);
  if (!file) files_.push_back(file = std::make_shared<VX_AssetBundleLoader>(path, std::move(decode)));
  file->lastRequestTime = Now.time;
  return file;
}
void VX_AssetBundleManager::SetReleaseOrder(const std::string& path, int releaseOrder) {
  if (const Loader file = GetLoader(path)) file->releaseOrder = releaseOrder;
}
int64_t VX_AssetBundleManager::GetTotalFileSize() const {
  int64_t size = 0;
  for (const Loader& file : files_) size += file->UseMemoryAboutByte();
  return size;
}

Task VX_AssetBundleManager::LoadScene(std::string path, std::string sceneName,
                                      std::function<void(Ref<Scene>)> callback) {
  const auto logic = VX_ResourceManager::Instance()->Logic();
  const Loader file = Open(path, logic ? logic->ConvertBundle() : nullptr);
  file->releaseOrder = -1;
  co_await Until([file] { return !file->isLoading; });
  const Ref<Scene> scene = file->bundle ? Scene::Load(std::move(sceneName)) : nullptr;  // keeps the bundle itself
  co_await Until([scene] { return !scene || scene->IsLoaded(); });
  callback(scene);
}

// ---- unloading

void VX_AssetBundleManager::UnloadUnusedAsset(int64_t maxSize, float deletionRate) {
  const auto isDue = [](const Loader& file) {
    return file.use_count() == 1 && file->releaseOrder == VX_AssetBundleLoader::leavesAtOnce;
  };
  if (GetTotalFileSize() <= maxSize && std::ranges::none_of(files_, isDue)) return;  // in nearly every frame

  // Sorts unused files to the end of the list, the next one to unload last.
  const auto unused = std::ranges::partition(files_, [](const Loader& file) { return file.use_count() > 1; });
  std::ranges::sort(unused, std::greater(),
                    [](const Loader& file) { return std::pair(-int64_t(file->releaseOrder), file->lastRequestTime); });
  size_t left = unused.size();
  const auto leave = [&] {
    leaving_.push_back(std::move(files_.back()));
    files_.pop_back();
    --left;
  };
  while (left && files_.back()->releaseOrder == VX_AssetBundleLoader::leavesAtOnce) leave();

  const int64_t over = GetTotalFileSize() - maxSize;
  if (over <= 0) return;
  int64_t unusedSize = 0;
  for (size_t i = files_.size() - left; i < files_.size(); ++i) unusedSize += files_[i]->UseMemoryAboutByte();
  int64_t toFree = std::max(over, int64_t(double(unusedSize) * double(Clamp(deletionRate, 0.0f, 1.0f))));
  while (left && toFree >= 0) {
    toFree -= files_.back()->UseMemoryAboutByte();
    leave();
  }
}
void VX_AssetBundleManager::ForceUnloadAll() {
  const auto left = std::ranges::stable_partition(
      files_, [](const Loader& file) { return file->IsBuiltIn() && file.use_count() > 1; });
  std::ranges::move(left, std::back_inserter(leaving_));
  files_.erase(left.begin(), left.end());
}

void VX_AssetBundleManager::Update() {
  if (leaving_.empty()) return;
  LoadingTime time;
  do leaving_.pop_back();
  while (!leaving_.empty() && !time.IsOver());
}
void VX_AssetBundleManager::OnFinalize() {
  files_.clear();
  leaving_.clear();
}
}  // namespace VX
