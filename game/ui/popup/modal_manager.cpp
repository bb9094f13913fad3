#include "game/ui/popup/modal_manager.h"

#include "game/ui/popup/popup_manager.h"
#include "game/ui/scene/camera_depth.h"

namespace VX {
namespace {
// Asks the manager at each touch, so that a block holds from the first touch on.
class ScreenModalLayer : public VX_UI_ModalLayer {
  FIELDS_OF(ScreenModalLayer, VX_UI_ModalLayer)

 public:
  bool IsActiveModal() const override { return VX_UI_ModalManager::Instance()->IsActiveModal(); }
};
}  // namespace

void VX_UI_ModalManager::OnInitialize() {
  const Ref<Camera> camera = Object()->Add<Camera>();
  camera->depth = float(CameraDepthManager::GetDepth(CameraDepth::UIModal));
  camera->clear = Camera::Nothing;
  camera->layers = {"Modal"};
  const Ref<GameObject> canvas = GameObject::Make("Canvas", Object());
  canvas->layer = LayerOf("Modal");
  canvas->Add<Canvas>()->camera = camera;
  GameObject::Make("Layer", canvas)->Add<ScreenModalLayer>();
}
bool VX_UI_ModalManager::IsActiveModal() const {
  const bool arePopupsToCome = on_.contains(int(ModalType::Popup)) && !VX_UI_PopupManager::IsAnyShown();
  return IsAnyOn() || arePopupsToCome || VX_UI_PopupManager::IsBusy();
}
}  // namespace VX
