// The halves of a festival and its rewards. The game shows them, and its server counts with them, too; each reads the
// tables in its own way.
#pragma once

#include <algorithm>

#include "game/data/config/item_data_simple.h"
#include "game/data/master/tables/marathon_events.h"

namespace Live::FestivalRules {
constexpr EventState StateOf(const MasterMarathonConfig& event, int64_t now) {
  if (now < event.StartTime) return EventState::NotYet;
  if (now < event.SecondHalfStartTime) return EventState::NowOpen;
  if (now < event.PlayEndTime) return EventState::NowOpen_After;
  if (now < event.ResultEndTime) return EventState::Result;
  return EventState::End;
}

// For each day on which a player comes.
constexpr ItemDataSimple DailyReward(const MasterMarathonConfig& event) {
  return {ItemType::Event, event.EventId, event.StartRewardCount};
}

// The first and the last place with this reward. A row can have only one place, or its two ends in either order.
constexpr std::pair<int, int> PlacesOf(const MasterMarathonPointRanking& reward) {
  return std::minmax(reward.RankMax, reward.RankMin < 1 ? reward.RankMax : reward.RankMin);
}

// ---- rewards for points, which may repeat

constexpr bool IsEndless(const MasterMarathonPointReward& reward) {
  return reward.LoopRewardPoint > 0 && reward.LoopRewardEndPoint == 0;
}
constexpr int64_t LastPoint(const MasterMarathonPointReward& reward) {
  if (reward.LoopRewardPoint < 0) return -1;  // it is never given
  if (reward.LoopRewardPoint == 0) return reward.Point;
  return IsEndless(reward) ? INT64_MAX : reward.LoopRewardEndPoint;
}
// How often it has repeated at these points.
constexpr int64_t Repeats(const MasterMarathonPointReward& reward, int64_t points) {
  return reward.LoopRewardPoint > 0 ? (points - reward.Point) / reward.LoopRewardPoint : 0;
}
// The points at which it is given next, above these; -1: never.
constexpr int64_t NextPoint(const MasterMarathonPointReward& reward, int64_t points) {
  const int64_t next =
      reward.Point > points ? reward.Point : reward.Point + reward.LoopRewardPoint * (Repeats(reward, points) + 1);
  return next > points && next <= LastPoint(reward) ? next : -1;
}
// The points at which it was given last, up to these; -1: it was not.
constexpr int64_t PreviousPoint(const MasterMarathonPointReward& reward, int64_t points) {
  const int64_t until = std::min(points, LastPoint(reward));
  return reward.Point <= until ? reward.Point + reward.LoopRewardPoint * Repeats(reward, until) : -1;
}
}  // namespace Live::FestivalRules
