// The base classes of the game's dialogs.
#pragma once

#include "game/ui/popup/fsm_popup.h"

namespace Live {
class LIVE_PopupBase : public VX::VX_SimplePopup {
  FIELDS_OF(LIVE_PopupBase, VX::VX_SimplePopup)

 public:
  Event<> BackKeyCallback;  // fires when the back key has closed the popup
  void OnBackKey() override;
};

// A popup whose state machine controls its phases (fsm_popup.h) and handles the back key.
class LIVE_FsmPopup : public VX::FsmPopup<LIVE_PopupBase> {
  FIELDS_OF(LIVE_FsmPopup, VX::FsmPopup<LIVE_PopupBase>)

 public:
  void OnBackKey() override;
};

// A popup that waits before each opening until its state machine calls FinishInitFSM.
class FsmInitPopup : public LIVE_PopupBase {
  FIELDS_OF(FsmInitPopup, LIVE_PopupBase)

 public:
  void FinishInitFSM() { isInitFsm_ = false; }

 protected:
  Task OnOpenPopupBegin() override;
  Task OnClosePopupComplete() override;

 private:
  bool isInitFsm_ = true;
};
}  // namespace Live
