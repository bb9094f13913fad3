// Marathon events: which one runs, how far it is, and what it gives.
#pragma once

#include "game/api/records/marathon_event.h"
#include "game/data/config/item_data_simple.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/stories.h"
#include "game/data/session/screen_data.h"

namespace Live {
struct EventData : MasterMarathonConfig {  // an EventId of 0: no event
  EventEnum::EventType EventType() const {
    return EventId ? EventEnum::EventType::Marathon : EventEnum::EventType::NONE;
  }
  // By the server's clock alone. EventUtility::GetEventState also knows whether points are still being counted.
  EventState GetEventState() const;
  ItemDataSimple JoinItemReward() const { return {ItemType::Event, EventId, StartRewardCount}; }  // for each day
};

// Three months of a year, for the choice of past events, or all times.
struct EventCalendarData {
  static constexpr int MonthRange = 3;
  enum class TextType { Full, Short };

  int eventCalendarId = 0;  // 0: all times
  int year = 0, startMonth = 0, endMonth = 0;
  int64_t startTime = 0, endTime = 0;

  EventCalendarData() = default;
  EventCalendarData(int eventCalendarId, int year, int startMonth, int endMonth);
  bool IsTimeInRange(int64_t time) const;
  std::string ToString(TextType textType) const;
};

using EventAchieveRewardData = MasterMarathonPointReward;
using EventRankBaseRewardData = MasterMarathonPointRanking;
struct EventRankGroupRewardData {  // all that is given for these places
  int RankMax = 0, RankMin = 0;
  std::vector<ItemDataSimple> RewardList;
};

struct EventStoryData {
  Api::PlayerEventStory Player;
  const MasterEventStory* Master = nullptr;

  // All stories; those that the player does not have are locked.
  static std::vector<EventStoryData> CreateAllStoryData(const std::vector<Api::PlayerEventStory>& saveList);
};

namespace EventUtility {
EventData FindCurrentEventData();  // until its results are no longer shown
EventData FindEventData(int eventId);
EventState GetEventState(int eventId);
std::vector<EventData> FetchReleasedEventList();
std::vector<EventCalendarData> CreateEventCalendarData();  // all times, and the years in which there were events
}  // namespace EventUtility
}  // namespace Live
