// The game's own popups and notices.
#include "engine/machine.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/flow/popups/popup_sequence.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/data/master/queries/characters.h"
#include "game/ui/popup/modal_manager.h"
#include "game/ui/then.h"

namespace Live {
namespace {
struct CommonPopupButtonData {
  In<std::string> buttonText;
  CommonPopup::ButtonColor buttonColor = CommonPopup::ButtonColor::Red;
  EventName buttonEvent;
  FIELDS(CommonPopupButtonData, buttonText, buttonColor, buttonEvent)
};
class CommonPopupAction : public Action {
  FIELDS_OF(CommonPopupAction, Action, popupSize, headerIcon, headerText, mainText, buttonArray, _backKeyCallback)

 protected:
  In<CommonPopup::Size> popupSize;
  In<CommonPopup::HeaderIcon> headerIcon;
  In<std::string> headerText, mainText;
  std::vector<CommonPopupButtonData> buttonArray;
  EventName _backKeyCallback;
  virtual Ref<CommonPopup> Open(std::vector<CommonPopup::ButtonData> buttons) = 0;

 private:
  After OnEnter() override {
    const Ref<CommonPopupAction> self = this;
    const auto send = [self](EventName event) {
      return [self, event] {
        if (self) self->Send(event);
      };
    };
    std::vector<CommonPopup::ButtonData> buttons;
    for (const CommonPopupButtonData& button : buttonArray)
      buttons.push_back({*button.buttonText, button.buttonColor, send(button.buttonEvent)});
    Open(std::move(buttons))->OnBackKeyAction = send(_backKeyCallback);
    return Stays;
  }
};
}  // namespace

// Each button closes the popup and sends its event; the back key does the same.
class LIVE_CommonPopup_Open : public CommonPopupAction {
  FIELDS_OF(LIVE_CommonPopup_Open, CommonPopupAction, targetCommonPopupObject)
  In<Ref<GameObject>> targetCommonPopupObject;

  Ref<CommonPopup> Open(std::vector<CommonPopup::ButtonData> buttons) override {
    const Ref<CommonPopup> popup = (*targetCommonPopupObject)->Get<CommonPopup>();
    return popup->Open(*popupSize, *headerIcon, *headerText, *mainText, std::move(buttons));
  }
};
REGISTER(LIVE_CommonPopup_Open)
// The same with the system's own popup, which stands in front of everything.
class LIVE_SystemPopup_Open : public CommonPopupAction {
  FIELDS_OF(LIVE_SystemPopup_Open, CommonPopupAction)

  Ref<CommonPopup> Open(std::vector<CommonPopup::ButtonData> buttons) override {
    return GameSystem::Instance()->OpenSystemPopup(*popupSize, *headerIcon, *headerText, *mainText, std::move(buttons));
  }
};
REGISTER(LIVE_SystemPopup_Open)

// Blocks touches, and shows that the player has to wait.
ACTION(LIVE_ModalManager_SetSpinnerModalActive, LIVEModalType liveModalType, bool setActiveBool) {
  VX::VX_UI_ModalManager::Instance()->SetActiveModal(liveModalType, setActiveBool);
  GameSystem::Instance()->LoadingManager()->SetActive(LoadingType::Spinner, setActiveBool);
}

// The notices end with the state; a popup that is open stays until the player closes it.
STAYING_ACTION(LIVE_PopupProcess_Execute, OwnerObject _popupProcess, EventName _successEvent, EventName _failureEvent) {
  StartTask(_popupProcess.Get<PopupProcessBase>()->Execute([=, this](PopupProcessBase::SequenceChangeState state) {
    Send(state == PopupProcessBase::SequenceChangeState::Success ? _successEvent : _failureEvent);
  }));
}
STAYING_ACTION(LIVE_PopupSequence_Execute, OwnerObject _popupSequenceManager, EventName _completeEvent) {
  StartTask(Then(_popupSequenceManager.Get<PopupSequenceManager>()->Execute(), [=, this] { Send(_completeEvent); }));
}
STAYING_ACTION(LIVE_PopupSequence_ExecuteTarget, const std::vector<In<Ref<GameObject>>>& _popupProcessList,
               EventName _allCompleteEvent, EventName _stopEvent) {
  std::vector<Ref<PopupProcessBase>> processes;
  for (const In<Ref<GameObject>>& object : _popupProcessList)
    processes.push_back(*object ? (*object)->Get<PopupProcessBase>() : nullptr);
  StartTask(PopupSequenceManager::Execute(
      std::move(processes), [=, this] { Send(_allCompleteEvent); }, [=, this] { Send(_stopEvent); }));
}
STAYING_ACTION(LIVE_Popup_MemberTeamFilters_Open, Ref<GameObject> _targetPopup, int _beforeTeamId,
               Out<int> _selectedTeamId, EventName _decideEvent, EventName _cancelEvent) {
  const auto decide = While(this, [=, this](int teamId) {
    _selectedTeamId = teamId;
    Send(_decideEvent);
  });
  _targetPopup->Get<MemberTeamFilterPopup>()->Open(MasterTeamUtility::CreateMasterTeamList(), _beforeTeamId, decide,
                                                   While(this, [=, this] { Send(_cancelEvent); }));
}
ACTION(Live_FsmInitPopup_FinishInitFSM, OwnerObject _popup) { _popup.Get<FsmInitPopup>()->FinishInitFSM(); }
}  // namespace Live
