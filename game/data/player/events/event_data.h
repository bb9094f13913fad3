// Marathon events: the current one, its state and its rewards.
#pragma once

#include "game/api/records/marathon_event.h"
#include "game/data/master/queries/festival_rules.h"
#include "game/data/master/tables/stories.h"
#include "game/data/session/event_prepare_data.h"

namespace Live {
struct EventData : MasterMarathonConfig {  // an EventId of 0 means that there is no event
  EventEnum::EventType EventType() const {
    return EventId ? EventEnum::EventType::Marathon : EventEnum::EventType::NONE;
  }
  // Depends only on the server's clock. EventUtility::GetEventState also knows if the final ranking is still missing.
  EventState GetEventState() const;
  ItemDataSimple JoinItemReward() const {  // once a day
    return EventId ? FestivalRules::DailyReward(*this) : ItemDataSimple();
  }
};

// A period in the list of past events: three months of a year, or all years.
struct EventCalendarData {
  static constexpr int MonthRange = 3;
  enum class TextType { Full, Short };

  int eventCalendarId = 0;  // 0: all years
  int year = 0, startMonth = 0, endMonth = 0;
  int64_t startTime = 0, endTime = 0;

  EventCalendarData() = default;
  EventCalendarData(int eventCalendarId, int year, int startMonth, int endMonth);
  bool IsTimeInRange(int64_t time) const;
  std::string ToString(TextType textType) const;
};

using EventAchieveRewardData = MasterMarathonPointReward;
using EventRankBaseRewardData = MasterMarathonPointRanking;
struct EventRankGroupRewardData {  // all rewards for a range of places
  int RankMax = 0, RankMin = 0;
  std::vector<ItemDataSimple> RewardList;
};
struct EventRankData {  // a player's place in the ranking
  Api::MarathonEventRankingSummaryList Data;
  int Rank() const { return Data.Rank; }
};

using EventMarathonData = EventPrepareData;  // marathons are the only events

struct EventStoryData {
  Api::PlayerEventStory Player;
  const MasterEventStory* Master = nullptr;

  // Returns all stories. Those that are missing in the saved list are locked.
  static std::vector<EventStoryData> CreateAllStoryData(const std::vector<Api::PlayerEventStory>& saveList);
};

namespace EventUtility {
// An event is current until its results are no longer shown. `ahead`: the one that will be so many seconds from now.
EventData FindCurrentEventData(int ahead = 0);
EventData FindEventData(int eventId);
EventState GetEventState(int eventId);
std::vector<EventData> FetchReleasedEventList();
std::string TextOfEnd(int eventId = 0);                    // tells that it is over; 0: the last one, whichever that was
std::vector<EventCalendarData> CreateEventCalendarData();  // all years, and each period in which there were events
}  // namespace EventUtility
}  // namespace Live
