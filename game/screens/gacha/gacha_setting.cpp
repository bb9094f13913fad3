#include "game/screens/gacha/gacha_setting.h"

#include <algorithm>

#include "game/app/flow/popups/common_popup.h"
#include "game/data/master/master_text.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/sound/sound_utility.h"

namespace Live {
GachaSettingData& GachaSettingUtility::GachaSettingData() {
  return LocalDataManager::Instance()->localData.gachaSettingData;
}
std::optional<TempGachaSettingData>& GachaSettingUtility::TempGachaSettingData() {
  return GachaDataHolder::Instance()->TempGachaSettingData;
}
void GachaSettingUtility::LoadData() { TempGachaSettingData().emplace().TempLocalData.CopyData(GachaSettingData()); }
void GachaSettingUtility::SaveData() {
  if (!TempGachaSettingData()) return;
  GachaSettingData().CopyData(TempGachaSettingData()->TempLocalData);
  LocalDataManager::Instance()->Save();
  DeleteTempData();
}
void GachaSettingUtility::DeleteTempData() { TempGachaSettingData().reset(); }
bool GachaSettingUtility::IsContinuationGachaSetting() {
  return TempGachaSettingData() && TempGachaSettingData()->IsContinuationGachaSetting;
}

bool GachaSettingUtility::IsWarningGachaSetting() {
  const Live::GachaSettingData& settings = GachaSettingData();
  return settings.autoLimitbreakFlag &&
         std::ranges::any_of(settings.autoLimitbreakRaritys, [](RarityType one) { return one > RarityType::NPlus; });
}
void GachaSettingUtility::OpenWarningGachaSettingPopup(std::function<void(bool isSure)> answer) {
  const auto decide = [answer = std::move(answer)](bool isSure) {
    return [=] {
      SoundUtility::PlaySe(isSure ? SEConst::Decision : SEConst::Cancel);
      answer(isSure);
    };
  };
  const Ref<CommonPopup> popup = CommonPopup::Create();
  popup->Open(TextOf("WRD80002047"),
              Format("<size=22>{0}{1}</size>{2}", TextOf("WRD80002044"), TextOf("WRD80002045"), TextOf("WRD80002046")),
              {{TextOf("WRD80001112"), CommonPopup::ButtonColor::Red, decide(true)},
               {TextOf("WRD80001111"), CommonPopup::ButtonColor::Blue, decide(false)}});
  popup->OptionWindowSize({704, 468});
  popup->OnBackKeyAction = decide(false);
}
}  // namespace Live
