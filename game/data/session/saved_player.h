// Who the player is and what he has set. These values are saved on the device as soon as they are set.
#pragma once

#include "game/data/settings/local_data_manager.h"

namespace Live {
class SavedPlayer {
 public:
  static const std::string& Uuid() { return Saved().uuid; }
  static const std::string& PlayerToken() { return Saved().playerToken; }
  static const std::string& PlayerUniqueId() { return Saved().playerUniqueId; }
  static const std::string& NativeTagName() { return Saved().nativeTagName; }
  static const std::string& CustomerId() { return Saved().customerId; }
  static std::string ReadableCustomerId() { return InGroups(CustomerId()); }
  static std::string InGroups(std::string digits);  // "2048 1196 77"
  static const std::string& PlayerName() { return Saved().playerName; }
  static int PlayerId() { return Saved().playerId; }  // -1: the player is not registered
  static int TemporaryState() { return Saved().temporaryState; }
  static bool OnceSkippedGamesServicesLogin() { return Saved().onceSkippedGamesServicesLogin; }
  static bool OnceSkippedStoragePermission() { return Saved().onceSkippedStoragePermission; }
  static void SetUuid(const std::string& value) { Keep(Saved().uuid, value); }
  static void SetPlayerToken(const std::string& value);  // an empty one changes nothing
  static void SetPlayerUniqueId(const std::string& value) { Keep(Saved().playerUniqueId, value); }
  static void SetNativeTagName(const std::string& value) { Keep(Saved().nativeTagName, value); }
  static void SetCustomerId(const std::string& value) { Keep(Saved().customerId, value); }
  static void SetPlayerName(const std::string& value) { Keep(Saved().playerName, value); }
  static void SetPlayerId(int value) { Keep(Saved().playerId, value); }
  static void SetTemporaryState(int value) { Keep(Saved().temporaryState, value); }
  static void SetOnceSkippedGamesServicesLogin(bool value) { Keep(Saved().onceSkippedGamesServicesLogin, value); }
  static void SetOnceSkippedStoragePermission(bool value) { Keep(Saved().onceSkippedStoragePermission, value); }

  static GameConst::Language Language() { return Settings().language; }
  // Applies to texts that are loaded from now on.
  static void SetLanguage(GameConst::Language value) { Keep(Settings().language, value); }
  // The quality levels of a live and of a music video. The renderer uses the one that was set last.
  static GameConst::DanceModeSpec DanceModeSpec();
  static GameConst::DanceModeSpec DanceModeSpecMV() { return Settings().mvPerformanceLevel; }
  static void SetDanceModeSpec(GameConst::DanceModeSpec value);
  static void SetDanceModeSpecMV(GameConst::DanceModeSpec value);
  static void ApplyDanceModeSpec();  // called at the start; a new player gets the level that suits the device
  static GameConst::DanceMode GetDanceMode(GameConst::DanceModeSpec level);
  static GameConst::DanceMode DanceMode() { return GetDanceMode(DanceModeSpec()); }
  static GameConst::DanceMode DanceModeMV() { return GetDanceMode(DanceModeSpecMV()); }

 private:
  static PlayerSaveData& Saved() { return LocalDataManager::Instance()->localData.playerSaveData; }
  static SettingData& Settings() { return LocalDataManager::Instance()->localData.settingData; }
  template <class T> static void Keep(T& member, const std::type_identity_t<T>& value) {
    member = value;
    LocalDataManager::Instance()->Save();
  }
};
}  // namespace Live
