// Loading templates.
#include "engine/machine.h"
#include "game/resources/loading/resource_manager.h"
#include "game/ui/then.h"
#include "game/ui/widgets/prefab_loader.h"

namespace VX {
namespace {
// Holds what both loaders share: the events, the output and the callback. A derived action only
// starts its load in OnEnter and hands over End().
class LoadPrefab : public Action {
  FIELDS_OF(LoadPrefab, Action, loadCompleteEvent, failedEvent, prefabResource)
  EventName loadCompleteEvent, failedEvent;
  Out<Ref<GameObject>> prefabResource;

 protected:
  VX_PrefabLoader::EndAction End() {
    return Live::While(this, [this](const Ref<GameObject>& prefab) {
      // The output is written before the event is sent, so whoever reacts to the event finds the
      // new template. A failed load arrives as null, which is stored as well and sends
      // `failedEvent`.
      prefabResource = prefab;
      Send(prefab ? loadCompleteEvent : failedEvent);
      Finish();
    });
  }
};
}  // namespace

// Loads the template that a loader names.
class VXE_PrefabLoader_Load : public LoadPrefab {
  FIELDS_OF(VXE_PrefabLoader_Load, LoadPrefab, prefabLoader)
  OwnerObject prefabLoader;

  After OnEnter() override {
    prefabLoader.Get<VX_PrefabLoader>()->LoadAsset(End());
    // Keeps the action running after OnEnter; the callback from End() finishes it.
    return Stays;
  }
};
REGISTER(VXE_PrefabLoader_Load)
// The template stays in memory as long as the dependant object.
class VXE_PrefabLoader_ManualLoad : public LoadPrefab {
  FIELDS_OF(VXE_PrefabLoader_ManualLoad, LoadPrefab, AssetKey, AssetName, dependantObject)
  In<std::string> AssetKey, AssetName;
  OwnerObject dependantObject;

  After OnEnter() override {
    const VX_PrefabObject handle(*AssetKey, *AssetName);
    VX_ResourceManager::Instance()->LoadAsset<GameObject>(handle, *dependantObject, End());
    return Stays;
  }
};
REGISTER(VXE_PrefabLoader_ManualLoad)
}  // namespace VX
