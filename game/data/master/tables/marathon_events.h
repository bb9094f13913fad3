// The tables of events in which players collect points.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// An event. Its item has the same id.
struct MasterMarathonConfig {
  static constexpr std::string_view tableName = "master_marathon_config";
  int EventId = 0;
  std::string MbEventNameId;
  std::string MbEventItemNameId;
  int StartRewardType = 0, StartRewardId = 0, StartRewardCount = 0;  // the reward for joining
  int64_t StartTime = 0, SecondHalfStartTime = 0, PlayEndTime = 0, ResultEndTime = 0;
  int SecondHalfFlag = 0;

  std::string EventName() const { return TextOf(MbEventNameId); }
  std::string EventItemName() const { return TextOf(MbEventItemNameId); }
  FIELDS(MasterMarathonConfig, EventId, MbEventNameId, MbEventItemNameId, StartRewardType, StartRewardId,
         StartRewardCount, StartTime, SecondHalfStartTime, PlayEndTime, ResultEndTime, SecondHalfFlag)
};

// A page of an event's introduction.
struct MasterMarathonRule {
  static constexpr std::string_view tableName = "master_marathon_rule";
  int EventId = 0;
  int RuleNo = 0;
  int RuleType = 0;  // EventRuleType
  std::string MbTextId;

  std::string Text() const { return TextOf(MbTextId); }
  FIELDS(MasterMarathonRule, EventId, RuleNo, RuleType, MbTextId)
};

// A reward for a number of points.
struct MasterMarathonPointReward {
  static constexpr std::string_view tableName = "master_marathon_point_reward";
  int EventId = 0;
  int PointRewardNo = 0;
  int Point = 0;
  int LoopRewardPoint = 0;                            // the reward repeats after this many points; 0: it is given once
  int LoopRewardEndPoint = 0;                         // the points at which it stops repeating; 0: it never stops
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  FIELDS(MasterMarathonPointReward, EventId, PointRewardNo, Point, LoopRewardPoint, LoopRewardEndPoint, RewardType,
         RewardId, RewardCount)
};

// A reward for a place in the ranking. Rows with the same places are given together.
struct MasterMarathonPointRanking {
  static constexpr std::string_view tableName = "master_marathon_point_ranking";
  int EventId = 0;
  int PointRankingNo = 0;
  int RankMax = 0, RankMin = 0;                       // the range of places; RankMin below 1: only RankMax
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  FIELDS(MasterMarathonPointRanking, EventId, PointRankingNo, RankMax, RankMin, RewardType, RewardId, RewardCount)
};

// A reward for a place in the ranking of scores.
struct MasterMarathonScoreRanking {
  static constexpr std::string_view tableName = "master_marathon_score_ranking";
  int EventId = 0;
  int ScoreRankingNo = 0;
  int RankMax = 0, RankMin = 0;
  int RewardType = 0, RewardId = 0, RewardCount = 0;  // ItemType, id, amount
  FIELDS(MasterMarathonScoreRanking, EventId, ScoreRankingNo, RankMax, RankMin, RewardType, RewardId, RewardCount)
};

// The points and items that a live gives during an event.
struct MasterMarathonLiveReward {
  static constexpr std::string_view tableName = "master_marathon_live_reward";
  int EventId = 0;
  int ViewDifficulty = 0;
  int EventPointBase = 0;
  int EventItemBase = 0;
  int ComboRankNoneRate = 0, ComboRankCRate = 0, ComboRankBRate = 0, ComboRankARate = 0, ComboRankSRate = 0;
  int ScoreRankNoneRate = 0, ScoreRankCRate = 0, ScoreRankBRate = 0, ScoreRankARate = 0, ScoreRankSRate = 0;
  FIELDS(MasterMarathonLiveReward, EventId, ViewDifficulty, EventPointBase, EventItemBase, ComboRankNoneRate,
         ComboRankCRate, ComboRankBRate, ComboRankARate, ComboRankSRate, ScoreRankNoneRate, ScoreRankCRate,
         ScoreRankBRate, ScoreRankARate, ScoreRankSRate)
};

// The tables of the first event, which have up to five rewards in a row.
struct MasterFirstEventReward {
  int RewardId1 = 0, RewardType1 = 0, RewardNum1 = 0;
  int RewardId2 = 0, RewardType2 = 0, RewardNum2 = 0;
  int RewardId3 = 0, RewardType3 = 0, RewardNum3 = 0;
  int RewardId4 = 0, RewardType4 = 0, RewardNum4 = 0;
  int RewardId5 = 0, RewardType5 = 0, RewardNum5 = 0;
  FIELDS(MasterFirstEventReward, RewardId1, RewardType1, RewardNum1, RewardId2, RewardType2, RewardNum2, RewardId3,
         RewardType3, RewardNum3, RewardId4, RewardType4, RewardNum4, RewardId5, RewardType5, RewardNum5)
};

// Rewards for points.
struct MasterArrivalEve01000001 : MasterFirstEventReward {
  static constexpr std::string_view tableName = "master_arrival_eve01000001";
  int ArrivalPoint = 0;
  FIELDS_OF(MasterArrivalEve01000001, MasterFirstEventReward, ArrivalPoint)
};

// Rewards for a score.
struct MasterHighScoreEve01000001 : MasterFirstEventReward {
  static constexpr std::string_view tableName = "master_high_score_eve01000001";
  int HighScorePoint = 0;
  FIELDS_OF(MasterHighScoreEve01000001, MasterFirstEventReward, HighScorePoint)
};

// Rewards for a place in the ranking.
struct MasterRankingEve01000001 : MasterFirstEventReward {
  static constexpr std::string_view tableName = "master_ranking_eve01000001";
  int RankingStartPoint = 0;
  int RankingEndPoint = 0;
  FIELDS_OF(MasterRankingEve01000001, MasterFirstEventReward, RankingStartPoint, RankingEndPoint)
};
}  // namespace Live
