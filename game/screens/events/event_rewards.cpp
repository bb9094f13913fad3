#include "game/screens/events/event_rewards.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/festival_rules.h"

namespace Live {
std::vector<EventAchieveRewardData> EventRewardUtility::FetchAchieveRewards(int eventId) {
  std::vector<EventAchieveRewardData> rewards;
  for (const auto* row : MasterDataDatabase::FetchAll<&MasterMarathonPointReward::EventId>(eventId))
    rewards.push_back(*row);
  std::ranges::stable_sort(rewards, {}, &EventAchieveRewardData::Point);
  return rewards;
}
std::vector<EventRankGroupRewardData> EventRewardUtility::FetchRankGroups(int eventId) {
  std::vector<EventRankGroupRewardData> groups;
  for (const auto* row : MasterDataDatabase::FetchAll<&MasterMarathonPointRanking::EventId>(eventId)) {
    const auto [first, last] = FestivalRules::PlacesOf(*row);
    const EventRankGroupRewardData its{.RankMax = first, .RankMin = row->RankMin < 1 ? 0 : last};
    auto group = std::ranges::find_if(groups, [&](const EventRankGroupRewardData& one) {
      return one.RankMax == its.RankMax && one.RankMin == its.RankMin;
    });
    if (group == groups.end()) group = groups.insert(groups.end(), its);
    group->RewardList.emplace_back(ItemType(row->RewardType), row->RewardId, row->RewardCount);
  }
  std::ranges::stable_sort(groups, {}, &EventRankGroupRewardData::RankMax);
  return groups;
}

std::vector<EventRewardUtility::PointReward> EventRewardUtility::FetchAround(int eventId, int points, size_t count) {
  using namespace MasterMarathonPointRewardUtility;
  std::vector<PointReward> around;
  PointReward reached = FetchPrev(eventId, points);
  const auto goBack = [&](size_t until) {
    for (; reached.row && around.size() < until; reached = FetchPrev(eventId, int(reached.point) - 1))
      around.insert(around.begin(), reached);
  };
  goBack(2);
  for (PointReward next = FetchNext(eventId, points); next.row && around.size() < count;
       next = FetchNext(eventId, int(next.point)))
    around.push_back(next);
  goBack(count);
  return around;
}
EventRewardUtility::PointReward EventRewardUtility::NextReward(int eventId, int points) {
  if (!EventEnumUtility::IsPlayableEventState(EventUtility::GetEventState(eventId))) return {};
  return MasterMarathonPointRewardUtility::FetchNext(eventId, points);
}
std::string EventRewardUtility::PointText(const EventAchieveRewardData& reward) {
  const auto number = [](int points) { return Format("<size=44>{0:N0}</size>", points); };
  if (reward.LoopRewardPoint < 1) return Format(TextOf("WRD80001243"), number(reward.Point));
  if (reward.LoopRewardEndPoint < 1)
    return Format(TextOf("WRD80001241"), number(reward.Point), number(reward.LoopRewardPoint));
  return Format(TextOf("WRD80001242"), number(reward.Point), number(reward.LoopRewardEndPoint),
                number(reward.LoopRewardPoint));
}
std::string EventRewardUtility::RankText(int best, int worst) {
  const std::string from = Format("{0:N0}", best);
  if (worst < 1 || worst == best) return Format(TextOf("WRD80001258"), from);
  return Format(TextOf("WRD80001237"), from, Format("{0:N0}", worst));
}
}  // namespace Live
