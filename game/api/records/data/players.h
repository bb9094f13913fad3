// The player, and other players as guests, friends and in rankings.
#pragma once

#include "game/api/records/data/cards.h"

namespace Live::Api {
struct PlayerInfo {
  int PlayerId = 0;
  std::string Name, Introduction;
  int Level = 0;
  int Exp = 0;  // the total experience
  int Money = 0;
  int PaidMoney = 0, PaidMoneyFree = 0;  // coins: bought, and received for free
  int FriendPoint = 0;
  int ExchangePoint = 0;
  int Stamina = 0;  // the stamina at StaminaRecoverTime; it recovers from then on
  int MaxStamina = 0;
  int64_t StaminaRecoverTime = 0;
  int TitleId = 0;
  int CharacterId = 0, CardId = 0;  // the idol and the card on the player's profile
  int CardBoxSize = 0;
  int LastUseUnitNo = 0, FavoriteUnitNo = 0;
  FIELDS(PlayerInfo, PlayerId, Name, Introduction, Level, Exp, Money, PaidMoney, PaidMoneyFree, FriendPoint,
         ExchangePoint, Stamina, MaxStamina, StaminaRecoverTime, TitleId, CharacterId, CardId, CardBoxSize,
         LastUseUnitNo, FavoriteUnitNo)
};

struct PlayerPlayData {
  int LiveClearExpert = 0, LiveClearHard = 0, LiveClearNormal = 0, LiveClearEasy = 0;  // numbers of cleared songs
  int FullComboExpert = 0, FullComboHard = 0, FullComboNormal = 0, FullComboEasy = 0;
  int StoryReadCount = 0;
  int CardCollectionCount = 0;
  FIELDS(PlayerPlayData, LiveClearExpert, LiveClearHard, LiveClearNormal, LiveClearEasy, FullComboExpert, FullComboHard,
         FullComboNormal, FullComboEasy, StoryReadCount, CardCollectionCount)
};
struct PlayerLiveResultCount {  // the number of cleared songs or of full combos at one difficulty
  int Difficulty = 0;
  int Count = 0;
  FIELDS(PlayerLiveResultCount, Difficulty, Count)
};

struct PlayerTitle {
  int TitleId = 0;
  int Status = 0;
  FIELDS(PlayerTitle, TitleId, Status)
};

// Another player, with the cards of the unit that other players can use.
struct PlayerGuest {
  std::string GuestKey;  // the PlayerId as a string
  std::string Name, Introduction;
  int Level = 0;
  int TitleId = 0;
  int Status = 0;  // FriendStatusType
  int FunCharacterId = 0;
  int64_t LastLoginDate = 0;
  std::vector<PlayerCard> CardList;
  std::vector<PlayerUnit> UnitList;  // the first unit is the one for guests, and its centre card helps in a live
  PlayerPlayData PlayData;
  FIELDS(PlayerGuest, GuestKey, Name, Introduction, Level, TitleId, Status, FunCharacterId, LastLoginDate, CardList,
         UnitList, PlayData)
};
struct PlayerGuestSummary {
  std::string GuestKey, Name;
  int Level = 0;
  int TitleId = 0;
  int Status = 0;  // FriendStatusType
  int64_t LastLoginDate = 0;
  int CenterCardId = 0, CenterCardLevel = 0, CenterCardExp = 0, CenterCardSkillLevel = 0, CenterCardLimitBreak = 0;
  FIELDS(PlayerGuestSummary, GuestKey, Name, Level, TitleId, Status, LastLoginDate, CenterCardId, CenterCardLevel,
         CenterCardExp, CenterCardSkillLevel, CenterCardLimitBreak)
};
}  // namespace Live::Api
