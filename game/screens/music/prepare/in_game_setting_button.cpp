#include "game/screens/music/prepare/in_game_setting_button.h"

#include "engine/machine.h"
#include "game/data/master/master_text.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/settings/setting_popup.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(InGameSettingButton)

void InGameSettingButton::Awake() {
  LocalDataManager::Instance()->onSavedEvent.Add(this, &InGameSettingButton::Refresh);
  Object()->Get<Button>()->Clicked.Add(this, [this] {
    VX::VX_UI_PopupManager::CreateOncePopup<SettingPopup>("dialogs/settings")
        ->Open(1, settingMode_ == InGameSettingMode::Mv ? 3 : 2);
  });
}
void InGameSettingButton::SetSettingMode(InGameSettingMode mode) {
  if (std::exchange(settingMode_, mode) != mode) Refresh();
}
void InGameSettingButton::Refresh() {
  const SettingData& settings = LocalDataManager::Settings();
  const bool isVideo = settingMode_ == InGameSettingMode::Mv;
  const auto level = size_t(GameConst::ToChoice(isVideo ? settings.mvPerformanceLevel : settings.livePerformanceLevel));
  constexpr const char* names[] = {"WRD80002099", "WRD80002099", "WRD80002100",
                                   "WRD80002101", "WRD80002102", "WRD80002103"};
  modeText_->text = TextOf(names[std::min(level, std::size(names) - 1)]);
}

using Mode = InGameSettingButton::InGameSettingMode;
ACTION(LIVE_InGameSettingButton_GetSettingMode, OwnerObject _inGameSettingButtonObject, Mode& _settingMode) {
  _settingMode = _inGameSettingButtonObject.Get<InGameSettingButton>()->SettingMode();
}
ACTION(LIVE_InGameSettingButton_SetSettingMode, OwnerObject _inGameSettingButtonObject, Mode _settingMode) {
  _inGameSettingButtonObject.Get<InGameSettingButton>()->SetSettingMode(_settingMode);
}
}  // namespace Live
