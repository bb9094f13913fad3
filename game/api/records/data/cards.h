// Cards and the units that they form.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct PlayerCard {
  int CardNo = 0;  // the player's own number for it, from 1 on; where a card is meant, 0 is none
  int CardId = 0;  // in the master data; several cards may have the same
  int Level = 0;
  int Exp = 0;  // in all; the level follows from it
  int SkillLevel = 0;
  int EvolveFlag = 0;
  int LimitBreak = 0;  // how often
  int ProtectFlag = 0;
  FIELDS(PlayerCard, CardNo, CardId, Level, Exp, SkillLevel, EvolveFlag, LimitBreak, ProtectFlag)
};

struct PlayerUnit {
  int UnitNo = 0;
  std::string Name;
  std::vector<int> MainCardNoList;  // one for each place, the centre first; 0 where it is empty
  std::vector<int> SubCardNoList;
  std::vector<int> CostumeIdList;  // what the main cards wear, place by place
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
