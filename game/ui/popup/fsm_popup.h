// A popup that is controlled by the state machine on its object. The machine receives an event for each phase, after
// the popup has done its own part of it, and answers by entering a state.
//
//   {"event": "VX/Popup/OnOpenPopupStart_Begin", "to": "CountUp"} ... {"name": "VX/Popup/OnOpenPopupStart_End"}
//
// A phase for whose event the machine has no global transition ends at once.
#pragma once

#include "game/ui/core_logic.h"
#include "game/ui/popup/simple_popup.h"

namespace VX {
// Adds the state machine to any class of popups.
template <class Popup> class FsmPopup : public Popup {
 protected:
  Ref<Machine> PopupFsm() const { return this->Object()->template Get<Machine>(); }

  Task OnInitializeOnce() override {
    co_await Until([this] { return bool(PopupFsm()->State()); });
    co_await Popup::OnInitializeOnce();
    co_await Tell("VX/Popup/OnInitializeOnce_Begin", "VX/Popup/OnInitializeOnce_End");
  }
  Task OnOpenPopupBegin() override {
    co_await Popup::OnOpenPopupBegin();
    co_await Tell("VX/Popup/OnOpenPopupBegin_Begin", "VX/Popup/OnOpenPopupBegin_End");
  }
  Task OnOpenPopupStart() override {
    co_await Popup::OnOpenPopupStart();
    co_await Tell("VX/Popup/OnOpenPopupStart_Begin", "VX/Popup/OnOpenPopupStart_End");
  }
  Task OnOpenPopupComplete() override {
    co_await Popup::OnOpenPopupComplete();
    co_await Tell("VX/Popup/OnOpenPopupComplete_Begin", "VX/Popup/OnOpenPopupComplete_End");
    CoreLogic::BroadcastEventToTarget(PopupFsm(), "VX/Popup/OnOpenPopup_Opened");
  }
  Task OnClosePopupBegin() override {
    co_await Popup::OnClosePopupBegin();
    co_await Tell("VX/Popup/OnClosePopupBegin_Begin", "VX/Popup/OnClosePopupBegin_End");
  }
  Task OnClosePopupStart() override {
    co_await Popup::OnClosePopupStart();
    co_await Tell("VX/Popup/OnClosePopupStart_Begin", "VX/Popup/OnClosePopupStart_End");
  }
  Task OnClosePopupComplete() override {
    co_await Popup::OnClosePopupComplete();
    co_await Tell("VX/Popup/OnClosePopupComplete_Begin", "VX/Popup/OnClosePopupComplete_End");
  }

 private:
  Task Tell(Id event, Id answer) { return CoreLogic::BroadcastEventFinishWaitToTarget(PopupFsm(), event, answer); }
};

class VX_FsmPopup : public FsmPopup<VX_SimplePopup> {
  FIELDS_OF(VX_FsmPopup, FsmPopup<VX_SimplePopup>)
};
}  // namespace VX
