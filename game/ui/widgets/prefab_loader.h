// Loads the template that its document names.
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
  Ref<GameObject> Resource() const { return prefabObject.Resource(); }  // empty until it is loaded

  using EndAction = std::function<void(Ref<GameObject> prefab)>;  // an empty Ref after a failure
  void LoadAsset(EndAction endAction = nullptr);
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                 EndAction endAction);
};
}  // namespace VX
