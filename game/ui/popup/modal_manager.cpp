#include "game/ui/popup/modal_manager.h"

#include "game/ui/popup/popup_manager.h"

namespace VX {
namespace {
// Asks when it is touched, so that not even the first touch slips through.
class ScreenModalLayer : public VX_UI_ModalLayer {
  FIELDS_OF(ScreenModalLayer, VX_UI_ModalLayer)

 public:
  bool IsActiveModal() const override { return VX_UI_ModalManager::Instance()->IsActiveModal(); }
};
}  // namespace

void VX_UI_ModalManager::OnInitialize() {
  constexpr float usualDepth = 80;
  modalCamera = Object()->Add<Camera>();
  modalCamera->depth = usualDepth;
  modalCamera->clear = Camera::Nothing;
  modalCamera->layers = {"Modal"};
  const Ref<GameObject> canvas = GameObject::Make("Canvas", Object());
  canvas->layer = LayerOf("Modal");
  canvas->Add<Canvas>()->camera = modalCamera;
  GameObject::Make("Layer", canvas)->Add<ScreenModalLayer>();
}
bool VX_UI_ModalManager::IsActiveModal() const { return IsAnyOn() || VX_UI_PopupManager::IsBusy(); }
}  // namespace VX
