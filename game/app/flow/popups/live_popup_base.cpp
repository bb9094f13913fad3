#include "game/app/flow/popups/live_popup_base.h"

namespace Live {
REGISTER(LIVE_PopupBase)
REGISTER(LIVE_FsmPopup)
REGISTER(FsmInitPopup)

void LIVE_PopupBase::OnBackKey() {
  Close();
  BackKeyCallback();
}
void LIVE_FsmPopup::OnBackKey() {
  VX::CoreLogic::BroadcastEventToTarget(PopupFsm(), "LIVE/Android/Popup/BackKeyAction");
}

// The contents are there, for the machine to fill them, but unseen.
Task FsmInitPopup::OnOpenPopupBegin() {
  Contents()->Get<Group>()->alpha = 0;
  Contents()->SetActive(true);
  co_await Until([this] { return !isInitFsm_; });
  co_await Base::OnOpenPopupBegin();
}
Task FsmInitPopup::OnClosePopupComplete() {
  isInitFsm_ = true;
  co_await Base::OnClosePopupComplete();
}
}  // namespace Live
