// The tables of idols, teams, costumes and member notes.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// An idol.
struct MasterCharacter {
  static constexpr std::string_view tableName = "master_character";
  int CharacterId = 0;
  int CharacterKeyId = 0;    // part of the names of her models and motions
  int CharacterSortNum = 0;  // lists are sorted by it, the lowest first
  int DefaultCostumeId = 0;
  std::string MbNameId, MbKanaId, MbRomaId;
  std::string MbBirthdayId, MbConstellationId, MbBloodTypeId;
  std::string MbHeightId, MbBwhId;
  std::string MbHobbyId, MbFavoriteId, MbUnfavoriteId;
  std::string MbGradeId, MbCvId, MbIntroductionId;
  int TeamId = 0;
  int Studies = 0, Sports = 0, Sensibility = 0, Life = 0, Personality = 0;  // the gauges of her profile
  int64_t StartTime = 0;                                                    // she is hidden until then

  std::string Name() const { return TextOf(MbNameId); }
  std::string Kana() const { return TextOf(MbKanaId); }
  std::string Roma() const { return TextOf(MbRomaId); }
  std::string Birthday() const { return TextOf(MbBirthdayId); }
  std::string Constellation() const { return TextOf(MbConstellationId); }
  std::string BloodType() const { return TextOf(MbBloodTypeId); }
  std::string Height() const { return TextOf(MbHeightId); }
  std::string Bwh() const { return TextOf(MbBwhId); }
  std::string Hobby() const { return TextOf(MbHobbyId); }
  std::string Favorite() const { return TextOf(MbFavoriteId); }
  std::string Unfavorite() const { return TextOf(MbUnfavoriteId); }
  std::string Grade() const { return TextOf(MbGradeId); }
  std::string Cv() const { return TextOf(MbCvId); }
  std::string Introduction() const { return TextOf(MbIntroductionId); }
  FIELDS(MasterCharacter, CharacterId, CharacterKeyId, CharacterSortNum, DefaultCostumeId, MbNameId, MbKanaId, MbRomaId,
         MbBirthdayId, MbConstellationId, MbBloodTypeId, MbHeightId, MbBwhId, MbHobbyId, MbFavoriteId, MbUnfavoriteId,
         MbGradeId, MbCvId, MbIntroductionId, TeamId, Studies, Sports, Sensibility, Life, Personality, StartTime)
};

// A speaker of notifications and button sounds, which the player can choose.
struct MasterCharacterMessage {
  static constexpr std::string_view tableName = "master_character_message";
  int CharacterMessageId = 0;
  int CharacterId = 0;
  int CharacterKeyId = 0;
  std::string MbStaminaRecoveryNotificationId, MbComebackNotificationId;
  std::string MbEnhancedItemNotificationId, MbNotReceivedNotificationId;
  std::string DecisionSe, CancelSe;  // voice cues
  int64_t StartTime = 0;             // it cannot be chosen until then

  std::string StaminaRecoveryNotification() const { return TextOf(MbStaminaRecoveryNotificationId); }
  std::string ComebackNotification() const { return TextOf(MbComebackNotificationId); }
  std::string EnhancedItemNotification() const { return TextOf(MbEnhancedItemNotificationId); }
  std::string NotReceivedNotification() const { return TextOf(MbNotReceivedNotificationId); }
  FIELDS(MasterCharacterMessage, CharacterMessageId, CharacterId, CharacterKeyId, MbStaminaRecoveryNotificationId,
         MbComebackNotificationId, MbEnhancedItemNotificationId, MbNotReceivedNotificationId, DecisionSe, CancelSe,
         StartTime)
};

// A team of idols. MasterCharacter::TeamId contains its members.
struct MasterTeam {
  static constexpr std::string_view tableName = "master_team";
  int TeamId = 0;
  int CharacterId1 = 0, CharacterId2 = 0, CharacterId3 = 0, CharacterId4 = 0, CharacterId5 = 0;
  std::string MbTeamNameFullId, MbTeamNameAbbreviationId, MbTeamIntroductionId;

  std::string TeamNameFull() const { return TextOf(MbTeamNameFullId); }
  std::string TeamNameAbbreviation() const { return TextOf(MbTeamNameAbbreviationId); }
  std::string TeamIntroduction() const { return TextOf(MbTeamIntroductionId); }
  FIELDS(MasterTeam, TeamId, CharacterId1, CharacterId2, CharacterId3, CharacterId4, CharacterId5, MbTeamNameFullId,
         MbTeamNameAbbreviationId, MbTeamIntroductionId)
};

// A costume of one idol. Its item has the same id.
struct MasterCostume {
  static constexpr std::string_view tableName = "master_costume";
  int CostumeId = 0;
  int CostumeSortNum = 0;
  int CostumeRarity = 0;
  int CostumeOnlyFlag = 0;
  int CharacterId = 0;
  int GrantFlag = 0;        // 0: it is not available now
  int CostumeCategory = 0;  // 0: ordinary costumes
  std::string MbCostumeNameId;
  std::string MbCostumeTextId;

  std::string CostumeName() const { return TextOf(MbCostumeNameId); }
  std::string CostumeText() const { return TextOf(MbCostumeTextId); }
  FIELDS(MasterCostume, CostumeId, CostumeSortNum, CostumeRarity, CostumeOnlyFlag, CharacterId, GrantFlag,
         CostumeCategory, MbCostumeNameId, MbCostumeTextId)
};

// A member note: a comic or a secret about an idol, which the player can unlock.
struct MasterMemberNote {
  static constexpr std::string_view tableName = "master_member_note";
  int MemberNoteId = 0;
  int CharacterId = 0;
  int MemberNoteType = 0;
  std::string MbComicTitleId;
  std::string MbSecretTitleId, MbSecretTextId;
  int64_t StartTime = 0;  // it is hidden until then

  std::string ComicTitle() const { return TextOf(MbComicTitleId); }
  std::string SecretTitle() const { return TextOf(MbSecretTitleId); }
  std::string SecretText() const { return TextOf(MbSecretTextId); }
  FIELDS(MasterMemberNote, MemberNoteId, CharacterId, MemberNoteType, MbComicTitleId, MbSecretTitleId, MbSecretTextId,
         StartTime)
};
}  // namespace Live
