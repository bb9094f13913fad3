// What the game remembers on the device: who plays, and his settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.language = language;
//   local->localData.settingData.isSaveFlag = true;
//   local->Save();
#pragma once

#include "game/data/config/region_const.h"
#include "game/framework/local_save_manager.h"

namespace Live {
struct PlayerSaveData : VX::LocalSaveData {
  int playerId = -1;  // not registered yet
  std::string playerUniqueId, nativeTagName, customerId, playerName;
  std::string uuid, playerToken;  // who knows them can play as this player: they are sealed, not in the file
  int temporaryState = 0;
  int64_t staminaAllRecoverUnixTime = 0, lastLoginUnixTime = 0;
  bool onceSkippedGamesServicesLogin = false, onceSkippedStoragePermission = false;
  FIELDS_OF(PlayerSaveData, VX::LocalSaveData, playerId, playerUniqueId, Unstored(uuid), nativeTagName, customerId,
            playerName, Unstored(playerToken), temporaryState, staminaAllRecoverUnixTime, lastLoginUnixTime,
            onceSkippedGamesServicesLogin, onceSkippedStoragePermission)
};
struct SettingData : VX::LocalSaveData {
  GameConst::Language language = RegionConst::DefaultLanguage();
  GameConst::DanceModeSpec livePerformanceLevel = GameConst::DanceModeSpec::None;  // none: nobody has looked yet
  GameConst::DanceModeSpec mvPerformanceLevel = GameConst::DanceModeSpec::Middle3D;
  FIELDS_OF(SettingData, VX::LocalSaveData, language, livePerformanceLevel, mvPerformanceLevel)
};
struct LocalData {
  PlayerSaveData playerSaveData;
  SettingData settingData;
  FIELDS(LocalData, Key("playerSaveData", playerSaveData), Key("settingData", settingData))
};

class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  void Save();  // what has its save flag up

 protected:
  void OnInitialize() override;
};
}  // namespace Live
