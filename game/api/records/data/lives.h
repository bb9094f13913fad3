// High scores, rewards and rankings of lives. A LivePlayId identifies a song at one difficulty.
#pragma once

#include "game/api/records/data/players.h"

namespace Live::Api {
struct PlayerLivePlay {  // the player's best results; a song without this record is locked
  int LivePlayId = 0;
  int MaxScore = 0, MaxCombo = 0;
  int StageClearCount = 0;
  int NewFlag = 0;
  FIELDS(PlayerLivePlay, LivePlayId, MaxScore, MaxCombo, StageClearCount, NewFlag)
};

struct PlayerLiveRewardItem {
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  FIELDS(PlayerLiveRewardItem, ItemType, ItemId, ItemCount)
};
struct PlayerLivePlayReward {
  std::vector<PlayerLiveRewardItem> RewardItemList;
  int Exp = 0;
  int FriendPoint = 0;
  int BeforePlayerLevel = 0, AfterPlayerLevel = 0;
  int Money = 0;
  std::vector<PlayerLivePlay> PlayerLivePlayList;
  FIELDS(PlayerLivePlayReward, RewardItemList, Exp, FriendPoint, BeforePlayerLevel, AfterPlayerLevel, Money,
         PlayerLivePlayList)
};
struct PlayerLivePlayScore {
  PlayerLivePlay PlayerLivePlayData;
  int NewRecordScore = 0, NewRecordCombo = 0;
  int RehearsalFlag = 0;  // 1: it was a rehearsal, which counts only for the score
  FIELDS(PlayerLivePlayScore, PlayerLivePlayData, NewRecordScore, NewRecordCombo, RehearsalFlag)
};
struct PlayerLiveTargetReward {  // the number of targets that the player has reached, before and after the live
  int BeforeCombo = 0, AfterCombo = 0;
  int BeforeScore = 0, AfterScore = 0;
  int BeforePlayCount = 0, AfterPlayCount = 0;
  FIELDS(PlayerLiveTargetReward, BeforeCombo, AfterCombo, BeforeScore, AfterScore, BeforePlayCount, AfterPlayCount)
};
struct PlayerRewardInfo {
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  int ReasonType = 0;  // PresentReasonType
  int ReasonId1 = 0, ReasonId2 = 0;
  FIELDS(PlayerRewardInfo, ItemType, ItemId, ItemCount, ReasonType, ReasonId1, ReasonId2)
};

struct MarathonEventPointReward {
  int Point = 0;  // the number of points that earns this reward
  int PointRewardNo = 0;
  FIELDS(MarathonEventPointReward, Point, PointRewardNo)
};
struct MarathonEventLivePlayResult {
  int EventResultValidFlag = 0;  // 1: the live has counted for the event
  int BeforeEventPoint = 0, AfterEventPoint = 0;
  int BeforeEventStamina = 0, AfterEventStamina = 0;
  std::vector<MarathonEventPointReward> PointRewardList;
  FIELDS(MarathonEventLivePlayResult, EventResultValidFlag, BeforeEventPoint, AfterEventPoint, BeforeEventStamina,
         AfterEventStamina, PointRewardList)
};

struct PlayerLiveRanking {
  int Rank = 0;
  int Score = 0;
  PlayerGuest GuestData;
  FIELDS(PlayerLiveRanking, Rank, Score, GuestData)
};
struct PlayerScoreList {
  int LivePlayId = 0;
  std::vector<int> Score, StageClear;
  FIELDS(PlayerScoreList, LivePlayId, Score, StageClear)
};
}  // namespace Live::Api
