// One request in the queue of the resource manager.
#pragma once

#include "game/resources/loading/resource_manager.h"

namespace VX {
class VX_ResourceManagerQueue final : public Thing {
 public:
  using Things = std::vector<Ref<Thing>>;

  std::string assetKey;
  Ref<Thing> dependant;
  int weight = 0;
  // For a download without a load:
  VX_ResourceManager::PathCallback downloaded;
  DownloadProgress progress;
  // For a load: the function and the name that find the asset, and the handle that receives it.
  VX_ResourceManager::Find find = nullptr;
  std::string name;
  bool isDecoration = false, isPicture = false;
  std::shared_ptr<Things> handle;
  std::function<void(const Things&)> loaded;

  // Downloads and opens the file, which may happen before the request reaches the front of the queue.
  void Step();
  bool IsBegun() const { return isBegun_; }
  bool IsOver() const { return isBegun_ && !work_; }
  void GiveUp();
  void BeginAnew();

  // All requests that are under way, by what they do.
  struct Counts {
    int preparing = 0, loading = 0;  // their files are downloaded, and opened
  };
  static Counts Count();
  static void CancelAll();  // the open requests fail

  // The results.
  std::string path;                            // of the file on the device; empty after a failure
  std::shared_ptr<VX_AssetBundleLoader> file;  // only of a load
  DownloadError error;
  bool isHeldUp = false;      // the player has not read the error yet
  bool leavesAtOnce = false;  // the file is unloaded as soon as it is unused

 private:
  Task Work();
  Bundle::Decode Checked(std::string hash) const;

  Task work_;
  bool isBegun_ = false;
};
}  // namespace VX
