// The bases of the game's own dialogs.
#pragma once

#include "game/ui/popup/fsm_popup.h"

namespace Live {
class LIVE_PopupBase : public VX::VX_SimplePopup {
  FIELDS_OF(LIVE_PopupBase, VX::VX_SimplePopup)

 public:
  Event<> BackKeyCallback;  // the back key has closed it
  void OnBackKey() override;
};

// Its state machine leads it through its phases (fsm_popup.h), and decides what the back key does.
class LIVE_FsmPopup : public VX::FsmPopup<LIVE_PopupBase> {
  FIELDS_OF(LIVE_FsmPopup, VX::FsmPopup<LIVE_PopupBase>)

 public:
  void OnBackKey() override;
};

// Opens when its state machine says that it is ready, anew each time.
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
