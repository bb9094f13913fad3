// What the game remembers on the device: who plays, and his settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.Set(&SettingData::language, language);
//   local->Save();
#pragma once

#include "game/data/settings/setting_data.h"

namespace Live {
struct PlayerSaveData : VX::LocalSaveData {
  int playerId = -1;  // not registered yet
  std::string nativeTagName, customerId, playerName;
  std::string playerUniqueId, uuid, playerToken;  // who knows one can play as this player: sealed, not in the file
  int temporaryState = 0;
  int64_t staminaAllRecoverUnixTime = 0, lastLoginUnixTime = 0;
  bool onceSkippedGamesServicesLogin = false, onceSkippedStoragePermission = false;
  FIELDS_OF(PlayerSaveData, VX::LocalSaveData, playerId, Unstored(playerUniqueId), Unstored(uuid), nativeTagName,
            customerId, playerName, Unstored(playerToken), temporaryState, staminaAllRecoverUnixTime, lastLoginUnixTime,
            onceSkippedGamesServicesLogin, onceSkippedStoragePermission)
};
struct LocalData {
  PlayerSaveData playerSaveData;
  SettingData settingData;
  FIELDS(LocalData, Key("playerSaveData", playerSaveData), Key("settingData", settingData))
};

class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  // What has its save flag up. False: the disk has no room or fails; then it holds until the program ends, NotSaved
  // tells the player, and the next Save tries again.
  bool Save();
  static inline Event<> NotSaved;

  // For who only reads. The usual ones as long as nobody has loaded the player's.
  static const SettingData& Settings();

 protected:
  void OnInitialize() override;

 private:
  void Load();
};
}  // namespace Live
