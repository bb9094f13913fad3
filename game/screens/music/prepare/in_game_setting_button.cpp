#include "game/screens/music/prepare/in_game_setting_button.h"

#include <array>

#include "engine/camera.h"
#include "engine/machine.h"
#include "game/data/master/master_text.h"
#include "game/data/session/data_manager.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/framework/command_line.h"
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
  using enum GameConst::DanceModeSpec;
  const auto session = DataManager::Instance();
  GameConst::DanceModeSpec level =
      settingMode_ == InGameSettingMode::Mv ? session->DanceModeSpecMV() : session->DanceModeSpec();
  if (commandLine.HasOwnQuality() && session->GetDanceMode(level) == GameConst::DanceMode::Mode3D)
    level = std::array{Low3D, Low3D, Middle3D, High3D}.at(size_t(Clamp(commandLine.quality.value_or(Quality()), 0, 3)));
  constexpr const char* names[] = {"WRD80002101", "WRD80002099", "WRD80002100",
                                   "WRD80002101", "WRD80002102", "WRD80002103"};
  modeText_->text = TextOf(names[size_t(GameConst::ToChoice(level))]);
}

using Mode = InGameSettingButton::InGameSettingMode;
ACTION(LIVE_InGameSettingButton_GetSettingMode, OwnerObject _inGameSettingButtonObject, Mode& _settingMode) {
  _settingMode = _inGameSettingButtonObject.Get<InGameSettingButton>()->SettingMode();
}
ACTION(LIVE_InGameSettingButton_SetSettingMode, OwnerObject _inGameSettingButtonObject, Mode _settingMode) {
  _inGameSettingButtonObject.Get<InGameSettingButton>()->SetSettingMode(_settingMode);
}
}  // namespace Live
