// Loads the assets of characters, and makes the controllers that play their motions.
//
//   loader.LoadAssetBundle<GameObject>(keeper, "resource3d/models/default/characters/chr001_1_head", "chr001_1_head",
//                                      [this](Ref<GameObject> head) { ... });
//
// Assets stay in memory as long as their keeper. A missing one is logged, and the callback gets none.
#pragma once

#include "engine/animator.h"
#include "game/resources/loading/resource_manager.h"

namespace Live {
struct MotionFile {
  std::string folder, file;  // "resource3d/motions/dance/", "dance001_1"; the motion has the name of the file
};

class ResourceLoader : public Thing {
 public:
  // The controller begins as a copy of this built-in one. An animator starts with its first state.
  explicit ResourceLoader(std::string controller = {}) : base_(std::move(controller)) {}

  // Each adds motions to the controller, whose states have their names: all those of a file, or those of a list.
  // Missing motions are left out.
  void SetupController(Ref<Thing> keeper, const std::string& folder, const std::string& file,
                       std::function<void()> done);
  void SetupController(Ref<Thing> keeper, std::vector<MotionFile> motions, std::function<void()> done);
  void SetupController(std::vector<Ref<Clip>> clips);
  void CleanupController();

  std::vector<Ref<Clip>> animationClips;  // those of the controller
  Ref<Controller> AnimatorController() const { return controller_; }
  Id GetMotionName(std::string_view clip) const;  // the state that plays it; empty when there is none

  template <class T> void LoadAssetBundle(Ref<Thing> keeper, const std::string& assetKey, const std::string& name,
                                          std::function<void(Ref<T>)> done) {
    if (!IsExist(assetKey)) {
      LogMissing(assetKey);
      return done(nullptr);
    }
    VX::VX_ResourceManager::Instance()->LoadAsset<T>(VX::VX_ResObject(assetKey, name), keeper,
                                                     [=](const Ref<T>& asset) {
                                                       if (!asset) LogMissing(assetKey);
                                                       done(asset);
                                                     });
  }
  static bool IsExist(const std::string& assetKey);

 private:
  const std::string base_;
  static void LogMissing(const std::string& assetKey);
  Own<Controller> controller_;
};
}  // namespace Live
