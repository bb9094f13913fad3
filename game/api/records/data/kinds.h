// What the whole numbers in records stand for.
#pragma once

#include "engine/fields.h"

namespace Live {
enum class GachaType { NONE, Friend, Rare, Event, Ticket };
NAMES(GachaType, NONE, Friend, Rare, Event, Ticket)
enum class GachaCostType { NONE, Coin, Friend, Discount, Ticket };
enum class GachaLotType { Normal, Discount, TicketOne, TicketTen };
// What became of a drawn card by itself. Practice: another card learned from it.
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
// How a friend request or its acceptance ended.
enum class ExecResult {
  Success,
  Error_AlreadyFriend,
  Error_OverFriendCount,
  Error_OverFriendCountByGuest,
  Error = 99,
};

enum class MissionCategory { Only = 1, Daily, Weekly, Event };
enum class MissionState { NotClear, Clear, ReceivedReward };

enum class CostRateType { Equal = 1, Twice, Quadruple };  // of the stamina that a live costs
enum class EventRuleState { NoRead, BeforeRead, AfterRead };

// Why a present or a reward was given.
enum class PresentReasonType {
  MissionOnly = 1,
  MainStory,
  Gacha,
  Trade,
  Coverage,
  LoginBonus,
  FriendShip,
  StrengtheGreatSuccess,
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
