// The data that the game saves on the device: the player's account and settings.
//
//   const auto local = LocalDataManager::Instance();
//   local->localData.settingData.Set(&SettingData::language, language);
//   local->Save();
#pragma once

#include "game/data/settings/out_game_setting_data.h"
#include "game/data/settings/setting_data.h"
#include "game/framework/local_flag_save.h"

namespace Live {
struct PlayerSaveData : VX::LocalSaveData {
  int playerId = -1;  // not registered yet
  std::string nativeTagName, customerId, playerName;
  std::string playerUniqueId, uuid,
      playerToken;  // each gives access to the account, so they are stored encrypted and not in the file
  int temporaryState = 0;
  int64_t staminaAllRecoverUnixTime = 0, lastLoginUnixTime = 0;
  bool onceSkippedGamesServicesLogin = false, onceSkippedStoragePermission = false;
  std::string currentMasterDataKey, currentResourceDataKey;  // of the files that were downloaded last
  bool isHome3D = false;                                     // the home screen shows its room
  FIELDS_OF(PlayerSaveData, VX::LocalSaveData, playerId, Unstored(playerUniqueId), Unstored(uuid), nativeTagName,
            customerId, playerName, Unstored(playerToken), temporaryState, staminaAllRecoverUnixTime, lastLoginUnixTime,
            onceSkippedGamesServicesLogin, onceSkippedStoragePermission, currentMasterDataKey, currentResourceDataKey,
            isHome3D)
};
// Notes of the members that the player has read: those of which the server does not know yet, and the others.
struct MemberNoteBowsedData : VX::LocalSaveData {
  std::vector<int> stackMemberNoteId, savedMemberNoteId;
  FIELDS_OF(MemberNoteBowsedData, VX::LocalSaveData, stackMemberNoteId, savedMemberNoteId)

  void AddStackData(int memberNoteId);
  bool ExistsStackData() const { return !stackMemberNoteId.empty(); }
  const std::vector<int>& GetStackData() const { return stackMemberNoteId; }
  void MoveStackToSaveData(const std::vector<int>& sentMemberNotes);  // the server knows them
};
// Songs that the server has released: those that the player has still to be told of, and the others.
struct MusicReleaseData : VX::LocalSaveData {
  std::vector<int> releasedLivePlayId, browsedLivePlayId;
  FIELDS_OF(MusicReleaseData, VX::LocalSaveData, releasedLivePlayId, browsedLivePlayId)

  void AddReleasedData(const std::vector<int>& livePlayIds);  // those that are new
  void MoveBrowsedData();                                     // the player has been told
};
struct LocalData {
  PlayerSaveData playerSaveData;
  SettingData settingData;
  MusicReleaseData musicReleaseData;
  MemberNoteBowsedData memberNoteBowsedData;
  OutGameSettingData outGameSettingData;
  GachaSettingData gachaSettingData;
  CharacterStoryLocalSave characterStoryLocalSave;
  FIELDS(LocalData, Key("playerSaveData", playerSaveData), Key("settingData", settingData),
         Key("musicReleaseData", musicReleaseData), Key("memberNoteBowsedData", memberNoteBowsedData),
         Key("OutGameSettingData", outGameSettingData), Key("gachaSettingData", gachaSettingData),
         Key("CharacterStoryLocalSave", characterStoryLocalSave))
};

class LocalDataManager final : public VX::SingletonBehaviour<LocalDataManager> {
 public:
  LocalData localData;
  // Writes the records whose save flag is set. False when the disk is full or fails: the values hold until the program
  // ends, NotSaved is raised to inform the player, and the next Save tries again.
  bool Save() { return SaveWith({}); }
  static inline Event<> NotSaved;

  // Forgets everything, as on a new device: settings, flags, and the account.
  void DeleteSave();

  // What the player has seen, released or done. A flag is written at once.
  VX::LocalFlagSaveBase& FlagSaveManager();
  // The same, with the flags that `work` sets, in one transaction.
  bool SaveWith(const std::function<void()>& work);

  // Read access. Returns the defaults until the player's settings are loaded.
  static const SettingData& Settings();

 protected:
  void OnInitialize() override;

 private:
  void Load();
};
}  // namespace Live
