// One request of the resource manager on its way to its turn.
#pragma once

#include "game/resources/resource_manager.h"

namespace VX {
class VX_ResourceManagerQue final : public Thing {
 public:
  using Things = std::vector<Ref<Thing>>;

  std::string assetKey;
  Ref<Thing> dependant;
  int weight = 0;
  // A mere download ...
  VX_ResourceManager::PathCallback downloaded;
  DownloadProgress progress;
  // ... or a load: what is looked for, and the handle that holds it then.
  VX_ResourceManager::Find find = nullptr;
  std::string name;
  bool isPicture = false;
  std::shared_ptr<Things> handle;
  std::function<void(const Things&)> loaded;

  // The work does not wait for the turn: to fetch the file, if need be, and to open it.
  void Step();
  bool IsBegun() const { return isBegun_; }
  bool IsOver() const { return isBegun_ && !work_; }
  void GiveUp();
  void BeginAnew();

  // What came of it.
  std::string path;                            // of the file on the device; empty: it cannot be had
  std::shared_ptr<VX_AssetBundleLoader> file;  // of a load
  DownloadError error;
  bool isHeldUp = false;      // until the player has read the error
  bool leavesAtOnce = false;  // the file, when nobody needs it any more

 private:
  Task Work();
  Bundle::Decode Checked(std::string hash) const;

  Task work_;
  bool isBegun_ = false;
};
}  // namespace VX
