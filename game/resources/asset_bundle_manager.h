// The bundles that are open, and how much room they take. The resource manager opens them; scenes come from here.
#pragma once

#include <limits>
#include <map>

#include "engine/world.h"
#include "game/framework/singleton.h"
#include "game/resources/sprite_container.h"

namespace VX {
// One file that is open: a bundle, or a picture that was made one. It stays open for whoever holds this.
class VX_AssetBundleLoader final : public Thing {
 public:
  static constexpr int leavesAtOnce = std::numeric_limits<int>::max();

  VX_AssetBundleLoader(std::string path, Bundle::Decode decode);
  ~VX_AssetBundleLoader() override;

  const std::string path;
  const int64_t fileSize;
  bool isLoading = true;
  Ref<Bundle> bundle;    // none until it is read, and when it cannot be
  int releaseOrder = 0;  // of those that nobody holds, larger ones go first; -1: scenes, which go last
  double lastRequestTime = 0;
  bool IsBuiltIn() const;              // comes with the program
  int64_t UseMemoryAboutByte() const;  // what it counts: its assets, or half as much again as its file

  // All its pictures; none when it has none. In a folder that comes with the program, each is a file of its own.
  Ref<VX_SpriteContainer> Sprites(std::string_view name);

 private:
  std::map<std::string, Own<VX_SpriteContainer>> sprites_;  // by the name of the only one; none: all
  int64_t assetSize_ = 0;
};

class VX_AssetBundleManager final : public SingletonBehaviour<VX_AssetBundleManager> {
 public:
  using Loader = std::shared_ptr<VX_AssetBundleLoader>;

  Loader Open(const std::string& path, Bundle::Decode decode = nullptr);  // or the one that is open
  Loader GetLoader(const std::string& path) const;                        // none: it is not open
  void SetReleaseOrder(const std::string& path, int releaseOrder);
  int64_t GetTotalFileSize() const;  // bytes that all open bundles take

  // Loads a scene out of a downloaded bundle beside those that are there; none when it cannot be had.
  Task LoadScene(std::string path, std::string sceneName, std::function<void(Ref<Scene>)> callback);

  // Of those that nobody holds: as many as it takes to stay below `maxSize`, but then at least this part of them.
  void UnloadUnusedAsset(int64_t maxSize = -1, float deletionRate = 1);  // without numbers all of them
  void ForceUnloadAll();  // but not what comes with the program and is in use
  // They end one after the other, so that no frame is late.
  bool IsUnloading() const { return !leaving_.empty(); }
  void Update() override;

 protected:
  void OnFinalize() override;

 private:
  std::vector<Loader> files_, leaving_;
};
}  // namespace VX
