// What state machines can do with the game's popups and notices.
#include "engine/machine.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/flow/popups/popup_sequence.h"
#include "game/app/flow/widgets/team_selecter.h"
#include "game/data/master/queries/characters.h"

namespace Live {
namespace {
struct CommonPopupButtonData {
  In<std::string> buttonText;
  CommonPopup::ButtonColor buttonColor = CommonPopup::ButtonColor::Red;
  EventName buttonEvent;
  FIELDS(CommonPopupButtonData, buttonText, buttonColor, buttonEvent)
};
}  // namespace

// Each button closes the popup and sends its event; the back key does the same.
class LIVE_CommonPopup_Open : public Action {
  FIELDS_OF(LIVE_CommonPopup_Open, Action, popupSize, headerIcon, headerText, mainText, buttonArray, _backKeyCallback,
            targetCommonPopupObject)
  In<CommonPopup::Size> popupSize;
  In<CommonPopup::HeaderIcon> headerIcon;
  In<std::string> headerText, mainText;
  std::vector<CommonPopupButtonData> buttonArray;
  EventName _backKeyCallback;
  In<Ref<GameObject>> targetCommonPopupObject;

  After OnEnter() override {
    const Ref<LIVE_CommonPopup_Open> self = this;
    const auto send = [self](EventName event) {
      return [self, event] {
        if (self) self->Send(event);
      };
    };
    std::vector<CommonPopup::ButtonData> buttons;
    for (const CommonPopupButtonData& button : buttonArray)
      buttons.push_back({*button.buttonText, button.buttonColor, send(button.buttonEvent)});
    const Ref<CommonPopup> popup = (*targetCommonPopupObject)->Get<CommonPopup>();
    popup->Open(*popupSize, *headerIcon, *headerText, *mainText, std::move(buttons));
    popup->OnBackKeyAction = send(_backKeyCallback);
    return Stays;
  }
};
REGISTER(LIVE_CommonPopup_Open)

// The notices end with the state; a popup that is open stays until the player closes it.
STAYING_ACTION(LIVE_PopupProcess_Execute, OwnerObject _popupProcess, EventName _successEvent, EventName _failureEvent) {
  StartTask(_popupProcess.Get<PopupProcessBase>()->Execute([=, this](PopupProcessBase::SequenceChangeState state) {
    Send(state == PopupProcessBase::SequenceChangeState::Success ? _successEvent : _failureEvent);
  }));
}
STAYING_ACTION(LIVE_PopupSequence_Execute, OwnerObject _popupSequenceManager, EventName _completeEvent) {
  StartTask([](Task sequence, std::function<void()> complete) -> Task {
    co_await std::move(sequence);
    complete();
  }(_popupSequenceManager.Get<PopupSequenceManager>()->Execute(), [=, this] { Send(_completeEvent); }));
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
  const auto decide = [=, this](int teamId) {
    _selectedTeamId = teamId;
    Send(_decideEvent);
  };
  _targetPopup->Get<MemberTeamFilterPopup>()->Open(MasterTeamUtility::CreateMasterTeamList(), _beforeTeamId, decide,
                                                   [=, this] { Send(_cancelEvent); });
}
ACTION(Live_FsmInitPopup_FinishInitFSM, OwnerObject _popup) { _popup.Get<FsmInitPopup>()->FinishInitFSM(); }
}  // namespace Live
