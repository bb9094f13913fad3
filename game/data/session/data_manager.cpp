#include "game/data/session/data_manager.h"

#include "game/data/session/event_prepare_data.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"

namespace Live {
SessionRecords& SessionRecords::Current() { return DataManager::Instance()->records_; }

DataManager::DataManager()
    : PlayerData(records_.Get<Live::PlayerData>()),
      EventPrepareData(records_.Get<Live::EventPrepareData>()),
      LoginBonusData(records_.Get<Live::LoginBonusData>()),
      ApiResponseContainer(records_.Get<Live::ApiResponseContainer>()),
      HomeBannerList(records_.Get<std::vector<Api::HomeBanner>>()),
      HomePopupNewsList(records_.Get<std::deque<Api::HomePopupNews>>()),
      InGamePrepareData(records_.Get<BasicInGamePrepareData>()),
      LiveParameter(records_.Get<InGameLiveParameter>()),
      InGameData(records_.Get<InGame::InGameData>()),
      InGameDebugParameter(records_.Get<Live::InGameDebugParameter>()),
      OutGameData(records_.Get<Live::OutGameData>()),
      MemberData(records_.Get<Live::MemberData>()),
      TmpHoldSettingData(records_.Get<std::optional<Live::TmpHoldSettingData>>()),
      StoryData(records_.Get<Live::StoryData>()) {
  InGamePrepareData.ResetData();
}

void DataManager::OnFinalize() {
  if (resourceHost == this) resourceHost = nullptr;
}
void DataManager::OnApplicationQuit() {
  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  local->localData.playerSaveData.Set(&PlayerSaveData::lastLoginUnixTime, CurrentTimeNum());
  local->Save();
  StaminaAllRecoverLocalTime();
  SingletonBehaviour::OnApplicationQuit();
}
}  // namespace Live

template void VX::SingletonBehaviour<Live::DataManager>::Create();
