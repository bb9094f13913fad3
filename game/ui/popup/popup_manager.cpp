#include "game/ui/popup/popup_manager.h"

#include "game/resources/loading/resource_manager.h"
#include "game/ui/popup/all_popups.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/scene/camera_depth.h"

namespace VX {
REGISTER(VX_PopupResourceLoader)

Event<std::string> VX_UI_PopupManager::Failed;

void VX_UI_PopupManager::OnInitialize() { VX_UI_ModalManager::Instance(); }
void VX_UI_PopupManager::OnFinalize() {
  for (const Container& container : containers_)
    if (container.camera) container.camera->Object()->Destroy();
}

// ---- how they are made

// An object below the manager stands for each popup that loads. Later it becomes a child of the popup, and so keeps the
// template loaded.
void VX_UI_PopupManager::Load(const VX_PopupObject& handle, Ref<Thing> owner, Kind kind,
                              std::function<void(Ref<VX_UI_PopupBase>)> created) {
  const std::string name = handle.assetKey;
  const Ref<GameObject> need = GameObject::Make(name, Object());
  VX_ResourceManager::Instance()->LoadAsset<GameObject>(handle, need, [=, this](const Ref<GameObject>& original) {
    const Ref<VX_UI_PopupBase> popup = owner ? Make(original, name, kind) : nullptr;
    if (popup) need->SetParent(popup->Object(), Keep::Local);
    else need->Destroy();
    if (owner) created(popup);
  });
}

Ref<VX_UI_PopupBase> VX_UI_PopupManager::Make(Ref<GameObject> original, const std::string& name, Kind kind) {
  const Ref<VX_UI_PopupBase> front = FindForegroundPopup(true);
  const Ref<Camera> camera = CurrentCamera();
  Ref<VX_UI_PopupBase> popup = original ? kind.find(*original) : nullptr;
  if (popup) popup = Copy(popup, camera->Object());
  if (!popup) {
    LogError("there is no such popup: {0}", name);
    Failed(name);
    return nullptr;
  }
  popup->ShowThrough(camera);
  popup->SetSortingOrder(front ? front->SortingOrder() + front->OptionAddSortingOrder() + 1 : 1);
  popup->instanceMode = kind.mode;
  popup->Object()->SetActive(true);
  return popup;
}

// Stands in an invisible scene and destroys its popups with it. They are kept outside, where they can be seen.
namespace {
class PopupsOutside : public Component {
 public:
  Ref<GameObject> popups;
  void OnDestroy() override {
    if (popups) popups->Destroy();
  }
};
}  // namespace
Ref<Camera> VX_UI_PopupManager::CurrentCamera() {
  std::erase_if(containers_, [](const Container& container) { return !container.camera; });
  const Ref<Scene> scene = Scene::Active();
  for (const Container& container : containers_)
    if (container.scene == scene) return container.camera;
  const Ref<GameObject> popups = GameObject::Make("Popups");
  if (!scene->IsVisible()) {
    GameObject::Make("Popups outside")->Add<PopupsOutside>()->popups = popups;
    popups->KeepBeyondScenes();
  }
  popups->layer = LayerOf("Popup");
  const Ref<Camera> camera = popups->Add<Camera>();
  camera->depth = float(CameraDepthManager::GetDepth(CameraDepth::UIPopup));
  camera->clear = Camera::Depth;
  camera->layers = {"Popup"};
  containers_.push_back({camera, scene});
  return camera;
}

// ---- which one is in front

Ref<VX_UI_PopupBase> VX_UI_PopupManager::FindForegroundPopup(bool isDeactivePopup) {
  if (!Exist()) return nullptr;
  Ref<VX_UI_PopupBase> front;
  for (const auto& [camera, scene] : Instance()->containers_) {
    if (!camera) continue;
    for (const Ref<VX_UI_PopupBase>& popup : camera->Object()->GetAllBelow<VX_UI_PopupBase>(Search::All)) {
      const bool isShown =
          popup->Object()->IsActiveInHierarchy() && popup->CurrentState() != VX_UI_PopupBase::PopupState::Deactive;
      if ((isShown || isDeactivePopup) && (!front || popup->SortingOrder() > front->SortingOrder())) front = popup;
    }
  }
  return front;
}
bool VX_UI_PopupManager::IsAnyShown() {
  for (const VX_UI_PopupBase& popup : AllPopups())
    if (IsSeen(popup)) return true;
  return false;
}
bool VX_UI_PopupManager::IsBusy() {
  const Ref<VX_UI_PopupBase> front = FindForegroundPopup();
  return (front && front->IsBusy()) || (Exist() && Instance()->Object()->Child(0));
}
bool VX_UI_PopupManager::OnBackKey() {
  if (VX_UI_ModalManager::Instance()->IsActiveModal()) return true;
  const Ref<VX_UI_PopupBase> front = FindForegroundPopup();
  if (front) front->OnBackKey();
  return bool(front);
}
}  // namespace VX
