// The bundles that are open, who uses them, and how much room they take. The resource manager asks here; scenes come
// from here too.
#pragma once

#include <functional>
#include <limits>
#include <memory>

#include "game/framework/singleton.h"
#include "game/resources/resource_manager_logic_base.h"

namespace VX {
// One open bundle.
class VX_AssetBundleLoader {
 public:
  static constexpr int leavesAtOnce = std::numeric_limits<int>::max();

  std::string path;
  Ref<Bundle> bundle;    // none until it is open
  int useCount = 0;      // assets of it that somebody holds
  int releaseOrder = 0;  // of the unused, larger ones go first; -1: scenes, which go last
  double lastRequestTime = 0;
  int64_t fileSize = 0;
  int64_t UseMemoryAboutByte() const;  // what it counts: its assets, or half as much again as its file
};

class VX_AssetBundleManager final : public SingletonBehaviour<VX_AssetBundleManager> {
 public:
  int loadingCount = 0;                                     // bundles that are being opened
  std::function<void(float progress)> loadProcessCallback;  // of the one that is being opened

  // Loads a scene out of a downloaded bundle beside those that are there; none when it cannot be had.
  Task LoadScene(std::string path, std::string sceneName, std::function<void(Ref<Scene>)> callback);
  void SetReleaseOrder(const std::string& path, int releaseOrder);
  int64_t GetTotalFileSize() const;  // bytes that all open bundles take
};
}  // namespace VX
