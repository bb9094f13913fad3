#include "game/app/flow/widgets/common_header.h"

#include "game/ui/core_logic.h"

namespace Live {
REGISTER(CommonHeader)

void CommonHeader::Awake() {
  Base::Awake();
  shownY_ = header_->localPosition.y;
}
void CommonHeader::Refresh() { VX::CoreLogic::BroadcastEventToTarget(Object()->Get<Machine>(), "Refresh"); }
void CommonHeader::ActiveAnimation() { Move(true); }
void CommonHeader::DeactiveAnimation() { Move(false); }
void CommonHeader::Move(bool isActive) {
  constexpr float height = 120;
  if (homeCanvas_) homeCanvas_->SetActive(isActive);
  movement_.Stop();
  movement_ = Animate(header_, header_->localPosition.y, shownY_ + (isActive ? 0 : height), 0.2f);
}
}  // namespace Live
