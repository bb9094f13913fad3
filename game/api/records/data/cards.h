// The player's cards and units.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerCard {
  int CardNo = 0;  // identifies the card among those of the player, beginning with 1; 0 means no card
  int CardId = 0;  // the MasterCard; the player can have several cards with the same CardId
  int Level = 0;
  int Exp = 0;  // the total experience, which determines the level
  int SkillLevel = 0;
  int EvolveFlag = 0;
  int LimitBreak = 0;  // the number of limit breaks
  int ProtectFlag = 0;
  FIELDS(PlayerCard, CardNo, CardId, Level, Exp, SkillLevel, EvolveFlag, LimitBreak, ProtectFlag)
};

struct PlayerUnit {
  int UnitNo = 0;
  std::string Name;
  std::vector<int> MainCardNoList;  // one card for each place, beginning with the centre; 0 for an empty place
  std::vector<int> SubCardNoList;
  std::vector<int> CostumeIdList;  // the costumes of the main cards, in the same order
  FIELDS(PlayerUnit, UnitNo, Name, MainCardNoList, SubCardNoList, CostumeIdList)
};

struct CardStrengthenInfo {
  int BeforeLevel = 0, AfterLevel = 0;
  int BeforeExp = 0, AfterExp = 0;
  int BeforeSkillLevel = 0, AfterSkillLevel = 0;
  int SuccessState = 0;  // 1: a great success
  FIELDS(CardStrengthenInfo, BeforeLevel, AfterLevel, BeforeExp, AfterExp, BeforeSkillLevel, AfterSkillLevel,
         SuccessState)
};
struct CardSellInfo {
  int BeforeMoney = 0, AfterMoney = 0;
  FIELDS(CardSellInfo, BeforeMoney, AfterMoney)
};
struct CardLimitBreakInfo {
  int BeforeLimitBreak = 0, AfterLimitBreak = 0;
  FIELDS(CardLimitBreakInfo, BeforeLimitBreak, AfterLimitBreak)
};
}  // namespace Live::Api
