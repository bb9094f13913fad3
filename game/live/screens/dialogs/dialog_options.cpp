#include "game/live/screens/dialogs/dialog_options.h"

#include "game/data/player/settings/setting_utility.h"
#include "game/sound/sound_system.h"
#include "game/ui/digits.h"

namespace Live::InGame {
REGISTER(DialogOptions)

void DialogOptions::Fill(const InGameCore& core) {
  struct Option {
    int SettingData::*setting;
    bool SettingData::*mute;  // null: it has none
    int step = 1;
  };
  const bool isVideo = core.musicGame.Parameter().inGameType == InGameType::MV;
  constexpr Option ofLive[] = {{&SettingData::liveBgmVolume, &SettingData::isMuteLiveBgmVolume},
                               {&SettingData::liveVoiceVolume, &SettingData::isMuteLiveVoiceVolume},
                               {&SettingData::liveSeVolume, &SettingData::isMuteLiveSeVolume},
                               {&SettingData::liveInterludeVolume, &SettingData::isMuteLiveInterludeVolume},
                               {&SettingData::liveSceneBrightness, nullptr, 10}};
  constexpr Option ofVideo[] = {{&SettingData::mvBgmVolume, &SettingData::isMuteMvBgmVolume},
                                {&SettingData::mvVoiceVolume, &SettingData::isMuteMvVoiceVolume}};
  SettingData& settings = SettingUtility::SaveData();
  for (size_t i = 0; i < sliders_.size(); ++i) {
    const Option option = isVideo ? ofVideo[i] : ofLive[i];
    const auto number = sliders_[i]->Object()->Parent()->Child("Value")->Get<Ui::Digits>();
    const bool isMuted = option.mute && settings.*option.mute;
    number->value = isMuted ? 0 : settings.*option.setting / option.step;
    sliders_[i]->SetValue(float(number->value));
    sliders_[i]->Changed.Add(this, [=, &settings](float value) {
      number->value = int(value);
      settings.Set(option.setting, int(value) * option.step);
      if (option.mute) settings.Set(option.mute, false);
      SettingUtility::Save();
      SoundSystem::Manager()->ApplyDanceVolume();
    });
  }
  if (isVideo) return;
  tapSound_->SetOn(settings.isLiveTapSound);
  tapSound_->Changed.Add(this, [&settings](bool isOn) {
    settings.Set(&SettingData::isLiveTapSound, isOn);
    SettingUtility::Save();
  });
}
}  // namespace Live::InGame
