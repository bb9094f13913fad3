// Endpoints of marathon events and their rankings. Requests ask for the ranks from RankingMax, the best, to RankingMin.
#pragma once

#include "game/api/records/data/items.h"
#include "game/api/records/data/marathon.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
struct MarathonEventRankingResult {  // the player's final rank and rewards
  int EventId = 0;
  int PointRank = 0;
  std::vector<int> PointRankingRewardNoList;
  FIELDS(MarathonEventRankingResult, EventId, PointRank, PointRankingRewardNoList)
};

ENDPOINT("marathonevent/home", RequestMarathonEventHome, ResponseMarathonEventHome, Reads)
struct RequestMarathonEventHome {
  int EventId = 0;
  FIELDS(RequestMarathonEventHome, EventId)
};
struct ResponseMarathonEventHome {
  int Result = 0;
  int PointRank = 0;
  int DailyCheckRewardFlag = 0;  // 1: the player has just received today's event items
  int RewardOverFlowCount = 0;   // the number of those items that the player had no room for
  List<MarathonEventRuleInfo> MarathonEventRuleInfoList;
  List<PlayerMarathonEventInfo> PlayerMarathonEventInfoList;
  List<PlayerItem> PlayerItemList;
  List<MarathonEventRankingResult> MarathonEventRankingResultList;
  List<PlayerEventStory> PlayerEventStoryList;
  FIELDS(ResponseMarathonEventHome, Result, PointRank, DailyCheckRewardFlag, RewardOverFlowCount,
         MarathonEventRuleInfoList, PlayerMarathonEventInfoList, PlayerItemList, MarathonEventRankingResultList,
         PlayerEventStoryList)
};

struct MarathonEventRankingSummaryList {  // one row of the ranking
  int Rank = 0;
  int Point = 0;
  PlayerGuestSummary GuestSummary;
  FIELDS(MarathonEventRankingSummaryList, Rank, Point, GuestSummary)
};

ENDPOINT("marathonevent/rankingsummarylist", RequestMarathonEventRankingSummaryList,
         ResponseMarathonEventRankingSummaryList, Reads)
struct RequestMarathonEventRankingSummaryList {
  int EventId = 0;
  int RankingMax = 0, RankingMin = 0;
  FIELDS(RequestMarathonEventRankingSummaryList, EventId, RankingMax, RankingMin)
};
struct ResponseMarathonEventRankingSummaryList {
  int Result = 0;
  List<MarathonEventRankingSummaryList> MarathonEventPointRankingList;
  FIELDS(ResponseMarathonEventRankingSummaryList, Result, MarathonEventPointRankingList)
};

struct MarathonEventHighScoreRanking {
  int Rank = 0;
  int HighScore = 0;
  PlayerGuest GuestData;
  FIELDS(MarathonEventHighScoreRanking, Rank, HighScore, GuestData)
};

ENDPOINT("marathonevent/highscoreranking", RequestMarathonHighScoreRanking, ResponseMarathonEventHighScoreRanking,
         Reads)
struct RequestMarathonHighScoreRanking {
  int EventId = 0;
  int RankingMax = 0, RankingMin = 0;
  FIELDS(RequestMarathonHighScoreRanking, EventId, RankingMax, RankingMin)
};
struct ResponseMarathonEventHighScoreRanking {
  int Result = 0;
  List<MarathonEventHighScoreRanking> MarathonEventHighScoreRankingList;
  FIELDS(ResponseMarathonEventHighScoreRanking, Result, MarathonEventHighScoreRankingList)
};

struct MarathonEventScoreRanking {
  int Rank = 0;
  int Score = 0;
  PlayerGuest GuestData;
  FIELDS(MarathonEventScoreRanking, Rank, Score, GuestData)
};

ENDPOINT("marathonevent/scoreranking", RequestMarathonScoreRanking, ResponseMarathonEventScoreRanking, Reads)
struct RequestMarathonScoreRanking {
  int EventId = 0;
  int RankingMax = 0, RankingMin = 0;
  FIELDS(RequestMarathonScoreRanking, EventId, RankingMax, RankingMin)
};
struct ResponseMarathonEventScoreRanking {
  int Result = 0;
  List<MarathonEventScoreRanking> MarathonEventScoreRankingList;
  FIELDS(ResponseMarathonEventScoreRanking, Result, MarathonEventScoreRankingList)
};
}  // namespace Live::Api
