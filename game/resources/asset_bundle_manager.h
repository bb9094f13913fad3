// Keeps track of the open bundles and the memory that they use. The resource manager opens them; LoadScene loads
// scenes.
#pragma once

#include <limits>
#include <map>

#include "engine/world.h"
#include "game/framework/singleton.h"
#include "game/resources/sprite_container.h"

namespace VX {
// An open file: a bundle, or a picture that was converted to one. It stays open as long as somebody holds this loader.
class VX_AssetBundleLoader final : public Thing {
 public:
  static constexpr int leavesAtOnce = std::numeric_limits<int>::max();

  VX_AssetBundleLoader(std::string path, Bundle::Decode decode);

  const std::string path;
  const int64_t fileSize;
  bool isLoading = true;
  Ref<Bundle> bundle;    // none while it loads and after a failure
  int releaseOrder = 0;  // unused files with a higher number are unloaded first; -1: scenes, which are last
  double lastRequestTime = 0;
  bool IsBuiltIn() const;              // comes with the program
  int64_t UseMemoryAboutByte() const;  // the size of its assets, or 1.5 times the size of the file

  // All sprites of the file; none without any. In a built-in bundle a name selects a single sprite.
  Ref<VX_SpriteContainer> Sprites(std::string_view name);

 private:
  std::map<std::string, Own<VX_SpriteContainer>> sprites_;  // by the name of the only one; none: all
  int64_t assetSize_ = 0;
  BundleUse use_;
};

class VX_AssetBundleManager final : public SingletonBehaviour<VX_AssetBundleManager> {
 public:
  using Loader = std::shared_ptr<VX_AssetBundleLoader>;

  // Returns the loader that is already open, if any.
  Loader Open(const std::string& path, Bundle::Decode decode = nullptr);
  Loader GetLoader(const std::string& path) const;  // none when the file is not open
  void SetReleaseOrder(const std::string& path, int releaseOrder);
  int64_t GetTotalFileSize() const;  // bytes that all open bundles take

  // Loads a scene from a downloaded bundle in addition to the present ones. The callback receives none after a failure.
  Task LoadScene(std::string path, std::string sceneName, std::function<void(Ref<Scene>)> callback);

  // Unloads unused files until all together take no more than `maxSize` bytes, and then at least this share of them.
  void UnloadUnusedAsset(int64_t maxSize = -1, float deletionRate = 1);  // by default all unused files
  void ForceUnloadAll();                                                 // except built-in files in use
  // Files are closed one after another over several frames, so that no frame is late.
  bool IsUnloading() const { return !leaving_.empty(); }
  void Update() override;

 protected:
  void OnFinalize() override;

 private:
  std::vector<Loader> files_, leaving_;
};
}  // namespace VX
