#include "game/ui/widgets/prefab_loader.h"

#include "game/resources/loading/resource_manager.h"

namespace VX {
REGISTER(VX_PrefabLoader)

void VX_PrefabLoader::LoadAsset(EndAction endAction) {
  prefabObject.SetResource(nullptr);
  VX_ResourceManager::Instance()->LoadAsset<GameObject>(prefabObject, Object(), [=](Ref<GameObject> prefab) {
    if (endAction) endAction(prefab);
  });
}
void VX_PrefabLoader::LoadAsset(const std::string& AssetKey, const std::string& AssetName,
                                const std::string& SubAssetName, EndAction endAction) {
  prefabObject = VX_PrefabObject(AssetKey, AssetName, SubAssetName);
  LoadAsset(std::move(endAction));
}
}  // namespace VX
