// The rewards of an event: for points, and for places in its ranking.
#pragma once

#include "game/data/player/events/event_data.h"

namespace Live::EventRewardUtility {
std::vector<EventAchieveRewardData> FetchAchieveRewards(int eventId);  // the lowest points first
std::vector<EventRankGroupRewardData> FetchRankGroups(int eventId);    // the best places first

// The index of the first reward that needs more points; of the last one if there is none.
size_t NextReward(const std::vector<EventAchieveRewardData>& rewards, int points);
std::string PointText(const EventAchieveRewardData& reward);  // also says how often it repeats
std::string RankText(int best, int worst);                    // `worst` below 1: the place alone
}  // namespace Live::EventRewardUtility
