/*
 * Holds the one set of scene settings that the program shares. ResObject names the file to load,
 * Take receives it and stores what it reads, and Instance then hands out a pointer to that.
 */
#include "game/data/assets/scene_setting_const.h"

#include <optional>

#include "engine/log.h"
#include "game/data/assets/asset_load_utility.h"

namespace Live {
static std::optional<SceneSettingConstObject> loaded;

VX::VX_ResObject SceneSettingConstObject::ResObject() {
  const AssetLoadUtility::LoadAssetInfo info("Const", "SceneSettingConst");
  return VX::VX_ResObject(info.assetKey, info.assetName);
}
// Reads into a local object first, so a missing or malformed file leaves the former settings, or
// null, in place. A later success assigns to the same object: pointers from Instance() stay valid,
// but the lists behind them change.
void SceneSettingConstObject::Take(Ref<TextFile> file) {
  SceneSettingConstObject read;
  if (Assert(file && FromJson(file->text, read, file->name), "the settings of scenes cannot be loaded"))
    loaded = std::move(read);
}
const SceneSettingConstObject* SceneSettingConstObject::Instance() { return loaded ? &*loaded : nullptr; }
}  // namespace Live
