// The rewards of an event: for points, and for places in its ranking.
#pragma once

#include "game/data/master/queries/events.h"
#include "game/data/player/events/event_data.h"

namespace Live::EventRewardUtility {
std::vector<EventAchieveRewardData> FetchAchieveRewards(int eventId);  // the lowest points first
std::vector<EventRankGroupRewardData> FetchRankGroups(int eventId);    // the best places first

// Up to so many rewards along the way of a player: the last two that he has reached, and the following ones.
using MasterMarathonPointRewardUtility::PointReward;
std::vector<PointReward> FetchAround(int eventId, int points, size_t count);
PointReward NextReward(int eventId, int points);              // none when the event is over
std::string PointText(const EventAchieveRewardData& reward);  // also says how often it repeats
std::string RankText(int best, int worst);                    // `worst` below 1: the place alone
}  // namespace Live::EventRewardUtility
