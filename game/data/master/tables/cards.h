// The tables of cards and their growth.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// One card of an idol. Players own copies of it, each with its own level.
struct MasterCard {
  static constexpr std::string_view tableName = "master_card";
  int CardId = 0;
  int CharacterId = 0;
  std::string MbCardNameId;
  int AlbumFlag = 0;
  int AlbumSortNo = 0;  // the N card with the highest number is the idol's default card
  int Attribute = 0;    // AttributeType, 1 to 3
  int CardRarity = 0;   // RarityType
  int VocalMin = 0, DanceMin = 0, VisualMin = 0, PhysicalMin = 0, MentalMin = 0, LifeMin = 0;  // at level 1
  int VocalMax = 0, DanceMax = 0, VisualMax = 0, PhysicalMax = 0, MentalMax = 0, LifeMax = 0;  // at the highest level
  int SkillId = 0;                                                                             // 0: none
  int LeaderSkillId = 0;
  int CardStoryId = 0;
  int CostumeId = 0;
  int VoiceId = 0;        // the MasterVoiceSet
  int AfterEvolveId = 0;  // the CardId after evolving; 0: it cannot evolve

  std::string CardName() const { return TextOf(MbCardNameId); }
  FIELDS(MasterCard, CardId, CharacterId, MbCardNameId, AlbumFlag, AlbumSortNo, Attribute, CardRarity, VocalMin,
         DanceMin, VisualMin, PhysicalMin, MentalMin, LifeMin, VocalMax, DanceMax, VisualMax, PhysicalMax, MentalMax,
         LifeMax, SkillId, LeaderSkillId, CardStoryId, CostumeId, VoiceId, AfterEvolveId)
};

// The common values of all cards of a rarity.
struct MasterCardBase {
  static constexpr std::string_view tableName = "master_card_base";
  int CardRarity = 0;  // RarityType
  int MaxLevel = 0;
  int BaseExp = 0, IncreaseExp = 0;  // experience as a material: base, and increase for each level
  int BaseMoney = 0;                 // the selling price
  int MaxLimitBreak = 0;
  int MaxSkillLevel = 0;
  int BaseSkillLevelUp = 0;      // the chance that such a card raises a skill as a material
  int GreatSuccessRewardId = 0;  // the strengthening item for a great success; 0: none
  FIELDS(MasterCardBase, CardRarity, MaxLevel, BaseExp, IncreaseExp, BaseMoney, MaxLimitBreak, MaxSkillLevel,
         BaseSkillLevelUp, GreatSuccessRewardId)
};

// The total experience for a level. A rarity and its evolved form share a column.
struct MasterCardExp {
  static constexpr std::string_view tableName = "master_card_exp";
  int CardLevel = 0;
  int ExpTableN = 0, ExpTableR = 0, ExpTableSr = 0, ExpTableUr = 0;
  FIELDS(MasterCardExp, CardLevel, ExpTableN, ExpTableR, ExpTableSr, ExpTableUr)
};

// The bonus for a number of limit breaks, beginning with 1. Rates are in units of 1/100,000 percent.
struct MasterLimitBreakTable {
  static constexpr std::string_view tableName = "master_limit_break_table";
  int CardRarity = 0;  // RarityType
  int LimitBreakCount = 0;
  int RateFriendship = 0, RateMoney = 0, RatePlayerExp = 0;
  int DropRateNormal = 0, DropRateRare = 0;
  int RateStatus = 0;  // the bonus on the card's parameters in a live
  FIELDS(MasterLimitBreakTable, CardRarity, LimitBreakCount, RateFriendship, RateMoney, RatePlayerExp, DropRateNormal,
         DropRateRare, RateStatus)
};
}  // namespace Live
