// Enumerations with the numbers that the master data and the server use.
#pragma once

#include "engine/fields.h"

namespace Live {
// The evolved form of each rarity follows it.
enum class RarityType { NONE, N, NPlus, R, RPlus, SR, SRPlus, UR, URPlus };
// GameEnumUtility relies on plain forms being odd and evolved ones even, and takes URPlus as the
// upper limit. A new rarity has to come as a pair at the end, and that limit has to move with it.
NAMES(RarityType, NONE, N, NPlus, R, RPlus, SR, SRPlus, UR, URPlus)
enum class RarityBitFlg { N = 1, NPlus = 2, R = 4, RPlus = 8, SR = 16, SRPlus = 32, UR = 64, URPlus = 128 };
// The bit of a rarity is 1 << (value - 1): SR is 5, so its bit is 16.
NAMES(RarityBitFlg, N, NPlus, R, RPlus, SR, SRPlus, UR, URPlus)

// The types of possessions, rewards and prices.
enum class ItemType {
  // The place of a type is its number. The table of words in game_const.cpp is indexed by it, and
  // ids of items carry it in their millions, so a type inserted in the middle would shift both.
  NONE,
  MaxStaminaRecovery,
  StaminaRecovery,
  PaidMoneyFree,
  PaidMoney,
  Strengthen,
  EvolveMaterial,
  Money,
  FriendPoint,
  SecondMoney,
  CostumeCopy,
  Title,
  GachaTicket,
  StoryRelease,
  MiniGamePlayTicket,
  Costume,
  ExchangeTicket,
  Event,
  Music,
  Card,
  RehearsalTicket,
  // CheckUsageItemId takes this as the last valid type; a type added after it would count as
  // Invalid until that limit is moved.
  Story,
};
NAMES(ItemType, NONE, MaxStaminaRecovery, StaminaRecovery, PaidMoneyFree, PaidMoney, Strengthen, EvolveMaterial, Money,
      FriendPoint, SecondMoney, CostumeCopy, Title, GachaTicket, StoryRelease, MiniGamePlayTicket, Costume,
      ExchangeTicket, Event, Music, Card, RehearsalTicket, Story)
enum class ItemBitFlg {  // stories have none
  // As with rarities, the shift is one less than the value in ItemType: Card is 19 and has bit 18.
  MaxStaminaRecovery = 1 << 0,
  StaminaRecovery = 1 << 1,
  PaidMoneyFree = 1 << 2,
  PaidMoney = 1 << 3,
  Strengthen = 1 << 4,
  EvolveMaterial = 1 << 5,
  Money = 1 << 6,
  FriendPoint = 1 << 7,
  SecondMoney = 1 << 8,
  CostumeCopy = 1 << 9,
  Title = 1 << 10,
  GachaTicket = 1 << 11,
  StoryRelease = 1 << 12,
  MiniGamePlayTicket = 1 << 13,
  Costume = 1 << 14,
  ExchangeTicket = 1 << 15,
  Event = 1 << 16,
  Music = 1 << 17,
  Card = 1 << 18,
  // The conversions between types and bits stop at this type (20).
  RehearsalTicket = 1 << 19,
};

// The numbers 5 to 7 have no name, so a table indexed by difficulty would need rows for them.
enum class DifficultyType { NONE, Easy, Normal, Hard, Expert, Tutorial = 8, MusicVideo = 9 };
NAMES(DifficultyType, NONE, Easy, Normal, Hard, Expert, Tutorial, MusicVideo)
enum class AttributeType { NONE, Active, Cool, Pretty, AllAttribute, AllMusic };  // cards and songs have 1 to 3
NAMES(AttributeType, NONE, Active, Cool, Pretty, AllAttribute, AllMusic)
enum class MusicCategory { NONE, Normal, Limited, Event };
NAMES(MusicCategory, NONE, Normal, Limited, Event)
enum class SkillCategory {
  NONE,
  ScoreUp,
  ScoreUp_DamageUp,
  ScoreUp_SlipDamage,
  ScoreUp_TimingHard,
  TimingEasy,
  ComboEasy,
  ComboBonus,
  // SkillCategoryDefense tests for the range from here to HealByTiming, 8 to 11, so these four
  // have to stay together.
  DamageDown,
  Heal,
  Regenerate,
  HealByTiming,
  SkillProbabilityUp,
  Revival,
  ComboKeep,
  LiveGaugeUp,
  ScoreUp_ComboOnlyPerfect,
  ScoreUp_PerfectTimingHard,
};
NAMES(SkillCategory, NONE, ScoreUp, ScoreUp_DamageUp, ScoreUp_SlipDamage, ScoreUp_TimingHard, TimingEasy, ComboEasy,
      ComboBonus, DamageDown, Heal, Regenerate, HealByTiming, SkillProbabilityUp, Revival, ComboKeep, LiveGaugeUp,
      ScoreUp_ComboOnlyPerfect, ScoreUp_PerfectTimingHard)
enum class LeaderSkillCategory {
  // Some names are the same as in SkillCategory but have other numbers, such as DamageDown with 3
  // here and 8 there, so one cannot be cast to the other.
  NONE,
  ParameterUp,
  SkillProbabilityUp,
  DamageDown,
  RewardUp_DamageUp,
  RewardUp_SlipDamage,
  RewardUp_TimingHard,
  ComboBonus,
};
NAMES(LeaderSkillCategory, NONE, ParameterUp, SkillProbabilityUp, DamageDown, RewardUp_DamageUp, RewardUp_SlipDamage,
      RewardUp_TimingHard, ComboBonus)
enum class CardParameterType { NONE, Vocal, Dance, Visual, Physical, Mental, Life, All };  // All: without Life
NAMES(CardParameterType, NONE, Vocal, Dance, Visual, Physical, Mental, Life, All)
enum class EventState { NotYet, NowOpen, NowOpen_After, WaitResult, Result, End };
// EventEnumUtility compares these by order. WaitResult and Result count as current and as ended at
// once, while End is only ended.
NAMES(EventState, NotYet, NowOpen, NowOpen_After, WaitResult, Result, End)
}  // namespace Live
