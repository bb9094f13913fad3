#include "game/screens/settings/button_voice_selecter.h"

#include "game/data/master/queries/characters.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/data_manager.h"

namespace Live {
REGISTER(ButtonVoiceSelecter)

std::vector<int> ButtonVoiceSelecter::CreateDataList() {
  const int64_t now = DataManager::Instance()->CurrentTimeNum();
  std::vector<int> idols, all;
  for (const MasterCharacter* idol : MasterCharacterUtility::FetchDisplayableAll(now))
    idols.push_back(idol->CharacterId);
  for (const MasterCharacterMessage* row : MasterCharacterMessageUtility::FetchDisplayableAll(now, idols))
    all.push_back(row->CharacterMessageId);
  return all;
}
void ButtonVoiceSelecter::OnChangedData(const int& characterMessageId) {
  using enum SettingUtility::CharacterMessageType;
  name_->text = SettingUtility::GetSelectedCharacterMessageText(characterMessageId, SoundEffect);
  SettingUtility::LoadCharacterMessageImage(picture_, characterMessageId, SoundEffect);
}
}  // namespace Live
