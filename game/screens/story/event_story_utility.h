// Rules for the stories of events.
#pragma once

#include "game/data/player/events/event_data.h"
#include "game/story/story_utility.h"

namespace Live {
// A story that was missed while its event was on can be opened with a key afterwards.
enum class EventStoryMode { EventNow = 1, EventEnd };
NAMES(EventStoryMode, EventNow, EventEnd)

struct EventStoryParts {  // their ids; 0: there is none
  int prologue = 0, epilogue = 0;
  std::vector<int> chapters;
};
struct EventStoryProgress {
  int current = 0;  // the first open chapter that is unread, or else the last open one, or the prologue
  int next = 0;     // the first locked chapter, or else the epilogue
  int missingPoints = 0;
};

namespace EventStoryUtility {
EventStoryParts PartsOf(int eventId);
EventStoryProgress ProgressOf(int eventId, int points);
EventStoryMode GetCurrentEventStoryMode(int storyId);  // several events share a story; one of them may be on
std::string GetUnlockText(const MasterEventStory& story, EventStoryMode mode);
void SortStoryEventList(std::vector<EventData>& events);                                    // the newest first
inline bool IsUseReleaseItem() { return StoryUtility::GetHasStoryReleaseItemCount() > 0; }  // the player has a key
inline int FindHasReleaseItemId() { return StoryUtility::FindHasStoryReleaseItemId(); }
}  // namespace EventStoryUtility
}  // namespace Live
