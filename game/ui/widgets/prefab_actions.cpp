// Actions that load templates.
#include "engine/machine.h"
#include "game/ui/widgets/prefab_loader.h"

namespace VX {
STAYING_ACTION(VXE_PrefabLoader_Load, OwnerObject prefabLoader, EventName loadCompleteEvent,
               Out<Ref<GameObject>> prefabResource) {
  prefabLoader.Get<VX_PrefabLoader>()->LoadAsset(
      [=, me = Ref<VXE_PrefabLoader_Load>(this)](const Ref<GameObject>& prefab) {
        if (!me) return;
        prefabResource = prefab;
        me->Send(loadCompleteEvent);
        me->Finish();
      });
}
}  // namespace VX
