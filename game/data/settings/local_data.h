// The records that the game saves on the device.
#pragma once

#include "game/data/settings/out_game_setting_data.h"
#include "game/data/settings/setting_data.h"

namespace Live {
struct PlayerSaveData : VX::LocalSaveData {
  int playerId = -1;  // not registered yet
  // Each of these gives access to the account, so they are stored encrypted and not in the file.
  std::string playerUniqueId, uuid, playerToken;
  std::string nativeTagName, customerId, playerName;
  int temporaryState = 0;
  std::string currentMasterDataKey, currentResourceDataKey;  // of the files on the device
  int64_t staminaAllRecoverUnixTime = 0, lastLoginUnixTime = 0;
  bool isHome3D = false;
  bool onceSkippedGamesServicesLogin = false, onceSkippedStoragePermission = false;
  FIELDS_OF(PlayerSaveData, VX::LocalSaveData, playerId, Unstored(playerUniqueId), Unstored(uuid), nativeTagName,
            customerId, playerName, Unstored(playerToken), temporaryState, currentMasterDataKey, currentResourceDataKey,
            staminaAllRecoverUnixTime, lastLoginUnixTime, isHome3D, onceSkippedGamesServicesLogin,
            onceSkippedStoragePermission)
};

// A live that was interrupted is not continued after a restart.
struct InGameRestartData : VX::LocalSaveData {
  static constexpr bool IsInGameRestart = false;
  FIELDS_OF(InGameRestartData, VX::LocalSaveData)
};

// The member notes that the player has seen: those that the server still has to be told of, and the others.
struct MemberNoteBrowsedData : VX::LocalSaveData {
  std::vector<int> stackMemberNoteId, savedMemberNoteId;
  FIELDS_OF(MemberNoteBrowsedData, VX::LocalSaveData, stackMemberNoteId, savedMemberNoteId)

  bool IsStackedData(int memberNoteId) const;
  bool IsSavedData(int memberNoteId) const;
  void AddStackData(int memberNoteId);
  bool ExistsStackData() const { return !stackMemberNoteId.empty(); }
  const std::vector<int>& GetStackData() const { return stackMemberNoteId; }
  void RemoveStackData(const std::vector<int>& sentMemberNotes);
  void AddSaveData(const std::vector<int>& sentMemberNotes);
  void MoveStackToSaveData(const std::vector<int>& sentMemberNotes) {  // the server knows these now
    RemoveStackData(sentMemberNotes);
    AddSaveData(sentMemberNotes);
  }
};

// Songs that the server has released: those that the player has still to be told of, and the others.
struct MusicReleaseData : VX::LocalSaveData {
  std::vector<int> releasedLivePlayId, browsedLivePlayId;
  FIELDS_OF(MusicReleaseData, VX::LocalSaveData, releasedLivePlayId, browsedLivePlayId)

  bool ExistsReleasedData() const { return !releasedLivePlayId.empty(); }
  std::vector<int> GetReleasedData() const { return releasedLivePlayId; }
  bool IsAddedReleasedData(int livePlayId) const;
  bool IsAddedBrowsedData(int livePlayId) const;
  void AddReleasedData(const std::vector<int>& livePlayIds);  // those that are new
  void MoveBrowsedData();                                     // the player has been told
  void AddBrowsedData(const std::vector<int>& livePlayIds);   // another screen has told him of these
};

// When the login bonuses came last, and when the next ones are there. LocalData does not contain it.
struct LoginBonusTmpData : VX::LocalSaveData {
  int64_t noobLoginBonusLastTime = 0, noobLoginBonusGetAvailableTime = 0;
  int64_t eventLoginBonusLastTime = 0, eventLoginBonusGetAvailableTime = 0;
  int64_t dailyLoginBonusLastTime = 0, dailyLoginBonusGetAvailableTime = 0;
  FIELDS_OF(LoginBonusTmpData, VX::LocalSaveData, noobLoginBonusLastTime, noobLoginBonusGetAvailableTime,
            eventLoginBonusLastTime, eventLoginBonusGetAvailableTime, dailyLoginBonusLastTime,
            dailyLoginBonusGetAvailableTime)

  void SetAvailableTimes(int64_t now);
};

struct LocalData {
  PlayerSaveData playerSaveData;
  GachaSettingData gachaSettingData;
  OutGameSettingData outGameSettingData;
  SettingData settingData;
  InGameRestartData inGameRestartData;
  CharacterStoryLocalSave characterStoryLocalSave;
  MemberNoteBrowsedData memberNoteBrowsedData;
  MusicReleaseData musicReleaseData;
  FIELDS(LocalData, Key("playerSaveData", playerSaveData), Key("gachaSettingData", gachaSettingData),
         Key("OutGameSettingData", outGameSettingData), Key("settingData", settingData),
         Key("InGameRestartData", inGameRestartData), Key("CharacterStoryLocalSave", characterStoryLocalSave),
         Key("memberNoteBowsedData" /* as in all saves */, memberNoteBrowsedData),
         Key("musicReleaseData", musicReleaseData))
};
}  // namespace Live
