// Rules for the stories of events.
#pragma once

#include "game/data/player/events/event_data.h"
#include "game/story/story_utility.h"

namespace Live {
// A story that was missed while its event was on can be opened with a key afterwards.
enum class EventStoryMode { EventNow = 1, EventEnd };
NAMES(EventStoryMode, EventNow, EventEnd)

namespace EventStoryUtility {
EventStoryMode GetCurrentEventStoryMode(int eventId);
std::string GetUnlockText(const MasterEventStory& story, EventStoryMode mode);
void SortStoryEventList(std::vector<EventData>& events);  // the newest first
}  // namespace EventStoryUtility
}  // namespace Live
