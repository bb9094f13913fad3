#include "game/stage/effects/sun_shaft_controller.h"

#include <algorithm>

namespace Live {
REGISTER(SunShaftController)

static std::vector<Ref<SunShaftController>>& Enabled() {
  static std::vector<Ref<SunShaftController>> all;
  return all;
}
void SunShaftController::OnEnable() { Enabled().emplace_back(this); }
void SunShaftController::OnDisable() {
  std::erase_if(Enabled(), [this](const auto& one) { return !one || one == this; });
}

Ref<SunShaftController> SunShaftController::Shining() {
  for (const Ref<SunShaftController>& one : Enabled())
    if (one && one->intensity > 0 && one->color.a > 0 && std::max({one->color.r, one->color.g, one->color.b}) > 0)
      return one;
  return nullptr;
}
}  // namespace Live
