// Reloads changed content while the program runs, and pictures that are too small for a screen that has grown.
// Textures, sprites, materials and shaders are updated in place; scenes are loaded again.
#include <algorithm>
#include <cstdlib>

#include "engine/assets/loaded_bundles.h"
#include "engine/frame.h"
#include "engine/job.h"
#include "engine/platform/screen.h"
#include "engine/render/textures/texture.h"

namespace engine {
static std::filesystem::file_time_type WrittenAt(const std::string& path) {
  std::error_code unknown;
  return std::filesystem::last_write_time(path, unknown);
}

static bool IsWatching() { return std::getenv("GOSEN_WATCH"); }  // set by pack --watch
static bool HasChanged(BundleFile& its) {
  if (!IsWatching()) return false;
  const auto time = WrittenAt(its.path), before = std::exchange(its.writtenAt, time);
  return time != before && before != std::filesystem::file_time_type();
}

void LoadedBundles::Watch() {
  constexpr int every = 16;   // frames
  static vec2 settledFor(0);  // the size of the screen for which all pictures have enough detail
  if (!IsWatching() && (Now.frame % every || Screen::Size() == settledFor)) return;
  bool isSettled = true;
  const std::vector<Ref<Bundle>> open = all;
  for (const Ref<Bundle>& bundle : open) {
    BundleFile& its = *bundle->file_;
    if (!its.isReady) {
      isSettled = false;
    } else if (its.changed) {
      isSettled = false;
      if (its.changed->IsRead()) TakeUp(*bundle, std::exchange(its.changed, nullptr));
    } else if (HasChanged(its) ||
               std::ranges::any_of(its.assets, [](const Own<Thing>& asset) { return LacksDetail(*asset); })) {
      isSettled = false;
      its.changed = std::make_shared<PackedFile>(its.path, its.decode);
      RunInBackground(
          bundle, [file = its.changed] { file->Read(); }, [] {});
    }
  }
  if (isSettled) settledFor = Screen::Size();
}

void LoadedBundles::TakeUp(Bundle& bundle, const std::shared_ptr<PackedFile>& changed) {
  BundleFile& its = *bundle.file_;
  if (!changed->isSound) return;
  for (const std::string& name : changed->needs) its.needs.push_back(Take(PathOfBuiltIn(name)));
  bool hasDocuments = false;
  for (PackedFile::Content& content : changed->contents) {
    if (!IsWatching() && content.kind != "texture") continue;  // only the pictures need more detail
    hasDocuments |= content.kind == "scene" || content.kind == "object" || content.kind == "machine";
    size_t i = 0;
    while (i < its.kinds.size() && (its.kinds[i] != content.kind || bundle.things_[i].first != content.name)) ++i;
    if (i == its.kinds.size()) {
      its.kinds.push_back(content.kind);
      its.makes.emplace_back();
      bundle.things_.emplace_back(content.name, nullptr);
    }
    const MakingFrom here(bundle);
    try {
      Thing* const made = content.make(changed);
      const Ref<Thing> old = bundle.things_[i].second;
      if (const auto asset = old.As<Asset>(); asset && asset->TakeOver(dynamic_cast<Asset&>(*made))) {
        delete made;
        continue;
      }
      if (const auto object = old.As<GameObject>()) object->Destroy();
      std::erase_if(its.assets, [&](const Own<Thing>& own) { return Ref<Thing>(own) == old; });
      Keep(bundle, i, made);
    } catch (...) {
      LogException(Format("{0}, {1} {2}", its.path, content.kind, content.name));
    }
  }
  if (IsWatching()) LogInfo("{0} has changed", its.path);
  if (hasDocuments) ReloadScenes(bundle);
}
}  // namespace engine
