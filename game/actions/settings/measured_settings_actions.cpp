// Actions of state machines for settings that the player hears or feels before he decides.
#include "engine/machine.h"
#include "game/app/flow/popups/songs/tap_timing_popup.h"
#include "game/data/master/queries/characters.h"
#include "game/screens/settings/member_select.h"

namespace Live::InGame {
NAMES(TapTimingAdjuster::AdjustType, Display, Sound)
}

namespace Live {
// Sends one of the events when the popup has measured, or was closed before.
class LIVE_Setting_TapTimingPopup_Open : public Action {
  FIELDS_OF(LIVE_Setting_TapTimingPopup_Open, Action, _tapTimingPopupObject, _tapTimingAdjustType, getDiffAverageFrame,
            successEvent, failedEvent)
  OwnerObject _tapTimingPopupObject;
  In<TapTimingPopup::AdjustType> _tapTimingAdjustType;
  Out<int> getDiffAverageFrame;
  EventName successEvent, failedEvent;

  After OnEnter() override {
    popup_ = _tapTimingPopupObject.Get<TapTimingPopup>();
    popup_->Open(
        *_tapTimingAdjustType,
        [this](int frames) {
          getDiffAverageFrame = frames;
          Send(successEvent);
        },
        [this] { Send(failedEvent); });
    return Stays;
  }
  void OnExit() override {
    if (popup_) popup_->RemoveActions();
  }
  Ref<TapTimingPopup> popup_;
};
REGISTER(LIVE_Setting_TapTimingPopup_Open)

ACTION(LIVE_Setting_CharacterSelect_GetData, int _characterMessageId, CharacterMessageType _characterMessageType,
       OwnerObject _selectedImage, std::string& _flexibleSelectedText, EventName _failureEvent) {
  if (!MasterCharacterMessageUtility::FetchOne(_characterMessageId)) {
    LogError("master is null");
    return Send(_failureEvent);
  }
  _flexibleSelectedText = SettingUtility::GetSelectedCharacterMessageText(_characterMessageId, _characterMessageType);
  SettingUtility::LoadCharacterMessageImage(_selectedImage.Get<VX::VX_ImageCustom>(), _characterMessageId,
                                            _characterMessageType);
}
}  // namespace Live
