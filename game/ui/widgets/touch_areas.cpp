#include "game/ui/widgets/touch_areas.h"

namespace Live {
REGISTER(GraphicCast)
REGISTER(OverlayButton)

void OverlayButton::Update() {
  const auto& fingers = Touches();
  const bool isHeld = !fingers.empty() && Object()->Area().Contains(fingers.front().On(*Object()));
  since_ = isHeld ? since_ + Now.delta : 0;
  if (since_ <= touchOverTime) return;
  since_ = 0;
  touchEvent();
}
}  // namespace Live
