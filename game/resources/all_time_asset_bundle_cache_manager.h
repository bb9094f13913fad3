// Keeps some assets loaded until the program ends. A template is copied at the start and outlives the scenes; its
// children refer to the assets. Each child becomes active for one frame, so that it loads them.
#pragma once

#include "game/framework/singleton.h"

namespace VX {
class AllTimeAssetBundleCacheObject final : public Component {
 public:
  bool isStarted = false;
  void Start() override;
};

class AllTimeAssetBundleCacheManager final : public SingletonBehaviour<AllTimeAssetBundleCacheManager> {
 public:
  bool allComplete = false;  // every child was active once

 protected:
  void OnInitialize() override;

 private:
  Task CheckLoadAll();
};
}  // namespace VX
