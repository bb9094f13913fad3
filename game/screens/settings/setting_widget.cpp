#include "game/screens/settings/setting_widget.h"

#include "engine/button.h"
#include "engine/machine.h"
#include "engine/slider.h"
#include "engine/value.h"
#include "game/api/api_manager.h"
#include "game/app/flow/widgets/selecter_button.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/texts/message_manager.h"

namespace Live {
REGISTER(SettingWidget)

void SettingWidget::Start() {
  Show();
  if (const Ref<Toggle> toggle = Object()->Get<Toggle>())
    toggle->Changed.Add(this, [this](bool isOn) {
      if (isOn || !choice) Change(choice.value_or(isOn));
    });
  if (const Ref<Slider> slider = Object()->Get<Slider>())
    slider->Changed.Add(this, [this](float value) { Change(int(value)); });
  if (const auto selecter = Object()->Get<SelecterButtonBase<int>>())
    selecter->onChanged.Add(this, [this](int value) { Change(value); });
  LocalDataManager::Instance()->onSavedEvent.Add(this, [this] { Show(); });
}

// Settings are numbers, enumerations or flags.
static int ValueOf(const SettingData& settings, const std::string& setting) {
  const Value value = GetMember(settings, setting);
  if (value.GetType() == &typeOf<GameConst::DanceModeSpec>)
    return int(GameConst::ToChoice(GameConst::DanceModeSpec(value.As<int>())));
  return value.As<bool>() ? 1 : value.As<int>();
}

void SettingWidget::Show() {
  const int value = ValueOf(SettingUtility::SaveData(), setting);
  if (const Ref<Toggle> toggle = Object()->Get<Toggle>()) toggle->SetOn(choice ? value == *choice : value != 0);
  if (const Ref<Slider> slider = Object()->Get<Slider>()) slider->SetValue(float(value));
  if (const auto selecter = Object()->Get<SelecterButtonBase<int>>(); selecter && selecter->currentData() != value)
    selecter->ChangeByData(value);
  if (reached) reached->SetActive(value >= choice.value_or(0));
  if (number) number->value = std::abs(value);
  if (plus) plus->SetActive(value > 0);
  if (minus) minus->SetActive(value < 0);
}

void SettingWidget::Change(int value) {
  SettingData& settings = SettingUtility::SaveData();
  if (value == ValueOf(settings, setting)) return;
  const GameConst::Language language = settings.language;
  const bool isFlag = GetMember(settings, setting).GetType() == &typeOf<bool>;
  SetMember(settings, setting, isFlag ? Value(value != 0) : Value(value));
  settings.KeepWithinBounds();
  SettingUtility::ApplySettingAll(false);
  SettingUtility::Save();
  if (settings.language == language) return;
  MessageManager::Instance()->InitializeStreamingAssets();
  MessageManager::Instance()->InitializeDownloadMessage();
  ApiManager::Instance()->HomeInformationTask();  // the home screen would begin with the news of the other language
}
void SettingWidget::Restore() {
  if (setting == "language") return;  // a player who cannot read the default language would be lost
  Change(ValueOf(SettingData(), setting));
}

ACTION(RestoreSettings, OwnerObject _pages) {
  for (const Ref<IDefaultSetting>& setting : (*_pages)->GetAllBelow<IDefaultSetting>()) setting->Restore();
}
}  // namespace Live
