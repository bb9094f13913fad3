#include "game/characters/resource_loader.h"

#include <algorithm>

namespace Live {
bool ResourceLoader::IsExist(const std::string& assetKey) {
  return VX::VX_ResourceManager::Instance()->Exists(assetKey);
}
void ResourceLoader::LogMissing(const std::string& assetKey) { LogError("the characters miss {0}", assetKey); }

void ResourceLoader::SetupController(Ref<Thing> keeper, const std::string& folder, const std::string& file,
                                     std::function<void()> done) {
  const std::string assetKey = folder + file;
  const auto take = [=, this, me = Ref<ResourceLoader>(this)](std::vector<Ref<Clip>> clips) {
    if (!me) return;
    if (clips.empty()) LogMissing(assetKey);
    SetupController(std::move(clips));
    done();
  };
  if (IsExist(assetKey)) VX::VX_ResourceManager::Instance()->LoadAssets<Clip>(VX::VX_ResObject(assetKey), keeper, take);
  else take({});
}

void ResourceLoader::SetupController(Ref<Thing> keeper, std::vector<MotionFile> motions, std::function<void()> done) {
  struct Arriving {
    std::vector<Ref<Clip>> clips;
    size_t open;
  };
  const auto all = std::make_shared<Arriving>(Arriving{{}, motions.size() + 1});
  const auto take = [=, this, me = Ref<ResourceLoader>(this)](const Ref<Clip>& clip) {
    if (clip) all->clips.push_back(clip);
    if (--all->open || !me) return;
    SetupController(std::move(all->clips));
    done();
  };
  for (const MotionFile& motion : motions)
    LoadAssetBundle<Clip>(keeper, motion.folder + motion.file, motion.file, take);
  take(nullptr);
}

// These end as they begin. All other motions are played once.
static bool Repeats(const std::string& motion) {
  constexpr std::string_view kinds[] = {"01walk", "03idle", "fever"};
  return std::ranges::any_of(kinds, [&](std::string_view kind) { return motion.starts_with(kind); });
}

void ResourceLoader::SetupController(std::vector<Ref<Clip>> clips) {
  if (!controller_) controller_ = base_.empty() ? Own(new Controller) : BuiltIn<Controller>(base_)->With({});
  for (const Ref<Clip>& clip : clips) {
    if (!clip || GetMotionName(clip->name)) continue;
    controller_->states.push_back({.name = Id(clip->name), .clip = clip, .loops = Repeats(clip->name)});
    animationClips.push_back(clip);
  }
}

void ResourceLoader::CleanupController() {
  controller_ = {};
  animationClips.clear();
}

Id ResourceLoader::GetMotionName(std::string_view clip) const {
  if (controller_)
    for (const Controller::State& state : controller_->states)
      if (state.clip && state.clip->name == clip) return state.name;
  return {};
}
}  // namespace Live
