// Loads the template that its document names, when it is told to.
#pragma once

#include "game/resources/res_object.h"

namespace VX {
class VX_PrefabObject : public VX_ResObject {
  FIELDS_OF(VX_PrefabObject, VX_ResObject)

 public:
  using VX_ResObject::VX_ResObject;
  Ref<GameObject> Resource() const { return VX_ResObject::Resource<GameObject>(); }
};

class VX_PrefabLoader : public Component {
  FIELDS_OF(VX_PrefabLoader, Component, prefabObject)

 public:
  VX_PrefabObject prefabObject;
  Ref<GameObject> Resourece() const { return prefabObject.Resource(); }  // none until it is loaded

  using EndAction = std::function<void(Ref<GameObject> prefab)>;  // none when it cannot be had
  void LoadAsset(EndAction endAction = nullptr);
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                 EndAction endAction);
};
}  // namespace VX
