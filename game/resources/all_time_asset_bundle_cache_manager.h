// Assets that stay loaded for the whole run: a template that is copied at start-up and outlives the scenes. Its
// children hold them; each is shown for a moment, one after the other, so that it loads what it needs.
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
  bool allComplete = false;  // every child was shown

 protected:
  void OnInitialize() override;

 private:
  Task CheckLoadAll();
};
}  // namespace VX
