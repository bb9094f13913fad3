// Enumerations for numbers in the records.
#pragma once

#include "engine/fields.h"

namespace Live {
enum class GachaType { NONE, Friend, Rare, Event, Ticket };
NAMES(GachaType, NONE, Friend, Rare, Event, Ticket)
enum class GachaCostType { NONE, Coin, Friend, Discount, Ticket };
enum class GachaLotType { Normal, Discount, TicketOne, TicketTen };
// What the game has automatically done with a drawn card. Practice means that another card has used it up to level up.
enum class GachaLotAutoEffect { None, LimitBreak, Practice, Sell, Protect };

enum class CampaignType {
  CurrencyIncrease = 1,
  ExpIncrease,
  FriendshipIncrease,
  StaminaHalf,
  ObtainItemIncrease,
  BigSuccessfulProbabilityIncrease,
};
enum class CampaignTargetCondition { NormalMusic = 1, LimitedMusic, EventMusic, All, OnlySpecificMusic };
enum class CampaignTargetAttribute { None, Active, Cool, Pretty, AllAttribute, AllMusic };

enum class FriendStatusType { NONE = -1, NotFriend, IsFriend, IsFavorite, RequestFromUser, RequestToUser };
// The result of sending or accepting a friend request.
enum class ExecResult {
  Success,
  Error_AlreadyFriend,
  Error_OverFriendCount,
  Error_OverFriendCountByGuest,
  Error = 99,
};

enum class MissionCategory { Only = 1, Daily, Weekly, Event };
enum class MissionState { NotClear, Clear, ReceivedReward };

enum class CostRateType { Equal = 1, Twice, Quadruple };  // the factor for the stamina that a live costs
NAMES(CostRateType, Equal, Twice, Quadruple)
enum class EventRuleState { NoRead, BeforeRead, AfterRead };

// Why the player has received a present or a reward.
enum class PresentReasonType {
  MissionOnly = 1,
  MainStory,
  Gacha,
  Trade,
  Coverage,
  LoginBonus,
  FriendShip,
  StrengthenGreatSuccess,
  CostumeCopy,
  Live,
  LivePlayTarget,
  MainStoryCount,
  CardStory,
  CharacterStory,
  CouplingStory,
  FriendShipCoupling,
  EventPointTarget,
  EventPointRanking,
  EventScoreRanking,
  MissionDaily,
  MissionWeekly,
  MissionEvent,
  LoginBonusRookie,
  LoginBonusEvent,
  LoginBonusComeback,
  GachaDiscountLot,
  EventStory,
  SystemGift = 50,
};
}  // namespace Live
