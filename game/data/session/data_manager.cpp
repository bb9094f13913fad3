#include "game/data/session/data_manager.h"

#include "game/data/session/basic_in_game_prepare_data.h"

namespace Live {
SessionRecords& SessionRecords::Current() { return DataManager::Instance()->records_; }

DataManager::DataManager() { records_.Get<BasicInGamePrepareData>().ResetData(); }

void DataManager::OnFinalize() {
  if (resourceHost == this) resourceHost = nullptr;
}
void DataManager::OnApplicationQuit() {
  const Ref<LocalDataManager> local = LocalDataManager::Instance();
  local->localData.playerSaveData.lastLoginUnixTime = CurrentTimeNum();
  local->Save();
  StaminaAllRecoverLocalTime();
  SingletonBehaviour::OnApplicationQuit();
}
}  // namespace Live

template void VX::SingletonBehaviour<Live::DataManager>::Create();
