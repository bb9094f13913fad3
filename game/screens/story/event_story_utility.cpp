#include "game/screens/story/event_story_utility.h"

#include <algorithm>

namespace Live {
EventStoryMode EventStoryUtility::GetCurrentEventStoryMode(int eventId) {
  for (const EventData& event : EventUtility::FetchReleasedEventList())
    if (event.EventId == eventId && event.GetEventState() == EventState::End) return EventStoryMode::EventEnd;
  return EventStoryMode::EventNow;
}
std::string EventStoryUtility::GetUnlockText(const MasterEventStory& story, EventStoryMode mode) {
  return mode == EventStoryMode::EventEnd ? TextOf("WRD80001315") : story.UnlockText();
}
void EventStoryUtility::SortStoryEventList(std::vector<EventData>& events) {
  std::ranges::stable_sort(events, std::greater(), &EventData::StartTime);
}
}  // namespace Live
