#include "game/ui/popup/modal_layer.h"

namespace VX {
REGISTER(VX_UI_ModalLayer)

Ref<VX_UI_ModalLayer> VX_UI_ModalLayer::CreateModalLayer(Ref<GameObject> parent) {
  return GameObject::Make("VX_UI_ModalLayer", parent)->Add<VX_UI_ModalLayer>();
}
void VX_UI_ModalLayer::Awake() {
  constexpr float beyond = 800;  // widgets behind it may reach under the notch, where a canvas ends
  Object()->anchorMin = vec2(0);
  Object()->anchorMax = vec2(1);
  Object()->localPosition = vec3(0);
  Object()->size = vec2(beyond);
}
}  // namespace VX
