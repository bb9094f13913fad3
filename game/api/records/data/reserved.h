// Reserved: these records belong to the server's interface, but no request and no answer contains one yet.
#pragma once

#include "game/api/records/data/cards.h"

namespace Live::Api {
// The same three amounts as PlayerCoinInfo, but with plural names, so the two do not match field
// by field.
struct PlayerHasCoins {
  int TotalCoins = 0, PaidCoins = 0, FreeCoins = 0;
  FIELDS(PlayerHasCoins, TotalCoins, PaidCoins, FreeCoins)
};
// Has the same field names as PlayerCoinInfo.
struct PresentCoinInfo {
  int TotalCoin = 0, PaidCoin = 0, FreeCoin = 0;
  FIELDS(PresentCoinInfo, TotalCoin, PaidCoin, FreeCoin)
};
// Shaped like PlayerStrengthenItem, but its id is a TicketId.
struct PlayerStrengthenTicket {
  int TicketId = 0;
  int Count = 0;
  FIELDS(PlayerStrengthenTicket, TicketId, Count)
};
struct PlayerTips {
  int TipsId = 0;
  FIELDS(PlayerTips, TipsId)
};

// Holds the fields of PlayerFriendList and adds MyFavorite, MyFriend and FriendPoint. A change to
// the shared fields concerns both.
struct PlayerFriend {
  std::string friendKey, Name;
  int Level = 0;
  int TitleId = 0;
  // The default 0 reads as NotFriend; NONE is -1 and must be set explicitly.
  int Status = 0;  // FriendStatusType
  int FunCharacterId = 0;
  // A whole PlayerCard, where PlayerGuestSummary spreads the centre card over separate fields.
  // CardNo 0 means that there is no card.
  PlayerCard CenterCardInfo;
  int64_t LastLoginDate = 0;
  int MyFavorite = 0, MyFriend = 0;
  int FriendPoint = 0;
  FIELDS(PlayerFriend, friendKey, Name, Level, TitleId, Status, FunCharacterId, CenterCardInfo, LastLoginDate,
         MyFavorite, MyFriend, FriendPoint)
};
// One friend, not a list, in spite of the name.
struct PlayerFriendList {
  std::string friendKey, Name;
  int Level = 0;
  int TitleId = 0;
  int Status = 0;  // FriendStatusType
  int FunCharacterId = 0;
  PlayerCard CenterCardInfo;
  int64_t LastLoginDate = 0;
  FIELDS(PlayerFriendList, friendKey, Name, Level, TitleId, Status, FunCharacterId, CenterCardInfo, LastLoginDate)
};
// Part of a PlayerCard, without CardNo, Exp, SkillLevel and ProtectFlag, so it tells the kind of
// card but cannot point to one particular copy.
struct FriendCenterCard {
  int CardId = 0;
  int Level = 0;
  int EvolveFlag = 0;
  int LimitBreak = 0;
  FIELDS(FriendCenterCard, CardId, Level, EvolveFlag, LimitBreak)
};

// PlayerCharacter without the costume that the idol wears.
struct PlayerCharacterCostume {
  int CharacterId = 0;
  std::vector<int> CostumeIdList;
  FIELDS(PlayerCharacterCostume, CharacterId, CostumeIdList)
};
// PlayerMemberRelationCharacter without UpdateTime, so two of these records cannot be ordered by
// age.
struct PlayerLiveResultCharacterFriendship {
  int CharacterId = 0, TargetCharacterId = 0;
  int Point = 0;
  int FriendshipLevel = 0;
  FIELDS(PlayerLiveResultCharacterFriendship, CharacterId, TargetCharacterId, Point, FriendshipLevel)
};

// Has neither ExpireTime nor RandomValue, unlike the daily and weekly records.
struct PlayerMissionOnly {
  int MissionOnlyId = 0;
  int ProgressValue = 0;
  int State = 0;
  FIELDS(PlayerMissionOnly, MissionOnlyId, ProgressValue, State)
};
// The weekly record differs from this one just in the name of its id.
struct PlayerMissionDaily {
  int MissionDailyId = 0;
  int ProgressValue = 0;
  int State = 0;
  int64_t ExpireTime = 0;
  int RandomValue = 0;
  FIELDS(PlayerMissionDaily, MissionDailyId, ProgressValue, State, ExpireTime, RandomValue)
};
struct PlayerMissionWeekly {
  int MissionWeeklyId = 0;
  int ProgressValue = 0;
  int State = 0;
  int64_t ExpireTime = 0;
  int RandomValue = 0;
  FIELDS(PlayerMissionWeekly, MissionWeeklyId, ProgressValue, State, ExpireTime, RandomValue)
};
// Has an ExpireTime like the daily and weekly records, but no RandomValue.
struct PlayerMissionEvent {
  int MissionEventId = 0;
  int ProgressValue = 0;
  int State = 0;
  int64_t ExpireTime = 0;
  FIELDS(PlayerMissionEvent, MissionEventId, ProgressValue, State, ExpireTime)
};

// Not interchangeable with PlayerPresent: ItemId and the dates are strings here, where
// PlayerPresent has an int and 64-bit times, and there is no ItemCount.
struct PlayerPresentMix {
  int PresentId = 0;
  int ItemType = 0;
  std::string ItemId;
  int ReasonType = 0;
  std::string ReasonId, PresentDate, ReceiveDate;
  int ReceiveFlag = 0;
  FIELDS(PlayerPresentMix, PresentId, ItemType, ItemId, ReasonType, ReasonId, PresentDate, ReceiveDate, ReceiveFlag)
};
struct ExchangesCountLimit {
  int ExchangesId = 0;
  int Count = 0;
  FIELDS(ExchangesCountLimit, ExchangesId, Count)
};
// The same three fields as PlayerLiveRewardItem.
struct ExchangesExchangeItem {
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  FIELDS(ExchangesExchangeItem, ItemType, ItemId, ItemCount)
};
}  // namespace Live::Api
