// Queries for events and happy hours.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/campaigns.h"
#include "game/data/master/tables/marathon_events.h"

namespace Live {
namespace MasterMarathonConfigUtility {
inline constexpr MasterRow<&MasterMarathonConfig::EventId> FetchOne{"MasterMarathonConfig is not found.(id:{0})"};
}  // namespace MasterMarathonConfigUtility

enum class EventRuleType { Before = 1, After };  // After: new in the second half
namespace MasterMarathonRuleUtility {
inline constexpr MasterRow<&MasterMarathonRule::EventId, &MasterMarathonRule::RuleNo> FetchMasterMarathonRule{
    "not found master marathonrule by eventid={0},no={1}"};
inline auto FetchMasterMarathonRuleList(int eventId) {
  return MasterDataDatabase::FetchAll<&MasterMarathonRule::EventId>(eventId);
}
}  // namespace MasterMarathonRuleUtility

namespace MasterMarathonPointRankingUtility {
const MasterMarathonPointRanking* FetchByRank(int eventId, int place);  // empty if the place has no reward
inline constexpr MasterRow<&MasterMarathonPointRanking::EventId, &MasterMarathonPointRanking::PointRankingNo> FetchByNo{
    "not found master marathonpointranking by eventid={0},no={1}"};
}  // namespace MasterMarathonPointRankingUtility

// Rewards for points. Some of them repeat.
namespace MasterMarathonPointRewardUtility {
inline constexpr MasterRow<&MasterMarathonPointReward::EventId, &MasterMarathonPointReward::PointRewardNo> FetchOne{};

struct PointReward {
  int64_t point = -1;  // the points that it needs; -1: there is no reward
  const MasterMarathonPointReward* row = nullptr;
};
PointReward FetchNext(int eventId, int point);  // the next reward above these points
PointReward FetchPrev(int eventId, int point);  // the last reward that these points have reached
}  // namespace MasterMarathonPointRewardUtility

namespace MasterHourEventUtility {
inline constexpr MasterRow<&MasterHourEvent::PlayerGroup> FetchOne{
    "MasterHourEvent is not found by player group (id:{0})"};
}  // namespace MasterHourEventUtility
namespace MasterHourEventPatternUtility {
inline constexpr MasterRow<&MasterHourEventPattern::HourEventPatternId> FetchOne{
    "MasterHourEventPattern is not found by hourEventPatternId (id:{0})"};
}  // namespace MasterHourEventPatternUtility
}  // namespace Live
