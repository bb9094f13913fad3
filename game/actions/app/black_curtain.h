// How dark it is behind an open popup: 0 to 1.
#pragma once

#include "game/ui/popup/simple_popup.h"

namespace Live {
inline Ref<Image> CachedBlackCurtain(const VX::VX_SimplePopup& popup) {
  const Ref<GameObject> curtain = popup.Object()->GetBelow("Curtain");
  return curtain ? curtain->Get<Image>() : nullptr;
}
inline float BlackCurtainAlpha(const VX::VX_SimplePopup& popup) {
  const Ref<Image> curtain = CachedBlackCurtain(popup);
  return curtain ? curtain->color.a : 0;
}
inline void SetBlackCurtainAlpha(const VX::VX_SimplePopup& popup, float alpha) {
  if (const Ref<Image> curtain = CachedBlackCurtain(popup)) curtain->color.a = alpha;
}
}  // namespace Live
