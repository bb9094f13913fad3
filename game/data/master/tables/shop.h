// The tables of gachas and the exchange shop.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// A gacha, from which the player draws cards.
struct MasterGacha {
  static constexpr std::string_view tableName = "master_gacha";
  int GachaId = 0;
  int GachaType = 0;
  int Priority = 0;
  int SrFlag = 0;
  int OddsTableId = 0;
  int OnceDiscountFlag = 0;  // 1: the first draw of each day costs less
  int ScheduleDisplayFlag = 0;
  int LayoutGroupId = 0;
  std::string MbGachaTopDetailId;
  std::string MbGachaInformationId;
  std::string MbGachaSrInformationId;
  int ProbabilityR = 0, ProbabilitySr = 0, ProbabilityUr = 0;
  int SpecialProbabilitySr = 0, SpecialProbabilityUr = 0;
  int64_t StartTime = 0, EndTime = 0;

  std::string GachaTopDetail() const { return TextOf(MbGachaTopDetailId); }
  std::string GachaInformation() const { return TextOf(MbGachaInformationId); }
  std::string GachaSrInformation() const { return TextOf(MbGachaSrInformationId); }
  FIELDS(MasterGacha, GachaId, GachaType, Priority, SrFlag, OddsTableId, OnceDiscountFlag, ScheduleDisplayFlag,
         LayoutGroupId, MbGachaTopDetailId, MbGachaInformationId, MbGachaSrInformationId, ProbabilityR, ProbabilitySr,
         ProbabilityUr, SpecialProbabilitySr, SpecialProbabilityUr, StartTime, EndTime)
};

// The name of a gacha, which remains after the gacha has ended.
struct MasterGachaName {
  static constexpr std::string_view tableName = "master_gacha_name";
  int GachaId = 0;
  std::string MbGachaNameId;

  std::string GachaName() const { return TextOf(MbGachaNameId); }
  FIELDS(MasterGachaName, GachaId, MbGachaNameId)
};

// The animation of a draw, which depends on the rarity of the result.
struct MasterGachaEffect {
  static constexpr std::string_view tableName = "master_gacha_effect";
  int GachaEffectId = 0;
  int EffectN = 0, EffectR = 0, EffectSr = 0, EffectUr = 0;
  FIELDS(MasterGachaEffect, GachaEffectId, EffectN, EffectR, EffectSr, EffectUr)
};

// One possible result of a gacha.
struct MasterGachaOddsTable {
  static constexpr std::string_view tableName = "master_gacha_odds_table";
  int OddsTableId = 0;
  int RewardId = 0, RewardType = 0;  // id, ItemType
  int RewardRarity = 0;
  int RewardRate = 0;
  int AppealFlag = 0;
  int RateUpFlag = 0;
  FIELDS(MasterGachaOddsTable, OddsTableId, RewardId, RewardType, RewardRarity, RewardRate, AppealFlag, RateUpFlag)
};

// An offer of the exchange shop.
struct MasterExchange {
  static constexpr std::string_view tableName = "master_exchange";
  int MasterExchangeId = 0;
  int ExchangeRewardType = 0, ExchangeRewardId = 0, ExchangeRewardCount = 0;  // ItemType, id, amount
  int ExchangeItemType = 0, ExchangeItemId = 0, ExchangeItemCount = 0;        // the price
  int ExchangeLimit = 0;                                                      // how often it can be bought; 0: no limit
  int LimitType = 0;                                                          // ExchangeLimitType
  int64_t StartTime = 0, EndTime = 0;                                         // when it is offered
  FIELDS(MasterExchange, MasterExchangeId, ExchangeRewardType, ExchangeRewardId, ExchangeRewardCount, ExchangeItemType,
         ExchangeItemId, ExchangeItemCount, ExchangeLimit, LimitType, StartTime, EndTime)
};
}  // namespace Live
