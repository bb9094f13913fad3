#include "game/screens/story/event_story_utility.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/stories.h"
#include "game/screens/story/common_story_data.h"

namespace Live {
static std::vector<const MasterEventStory*> StoriesOf(int eventId, EventStoryUnlockCondition part) {
  std::vector<const MasterEventStory*> stories;
  for (const MasterEventStory* story : MasterDataDatabase::FetchAll<&MasterEventStory::EventId>(eventId))
    if (story->UnlockCondition == int(part)) stories.push_back(story);
  std::ranges::stable_sort(stories, {}, &MasterEventStory::EpisodeNum);
  return stories;
}
EventStoryParts EventStoryUtility::PartsOf(int eventId) {
  using enum EventStoryUnlockCondition;
  const auto first = [=](EventStoryUnlockCondition part) {
    const auto stories = StoriesOf(eventId, part);
    return stories.empty() ? 0 : stories.front()->EventStoryId;
  };
  EventStoryParts parts{.prologue = first(Prologue), .epilogue = first(Epilogue), .chapters = {}};
  for (const MasterEventStory* story : StoriesOf(eventId, Chapter)) parts.chapters.push_back(story->EventStoryId);
  return parts;
}

EventStoryProgress EventStoryUtility::ProgressOf(int eventId, int points) {
  const EventStoryParts parts = PartsOf(eventId);
  EventStoryProgress progress{.current = parts.prologue, .next = parts.epilogue};
  bool isUnread = false, isLocked = false;
  for (const MasterEventStory* story : StoriesOf(eventId, EventStoryUnlockCondition::Chapter)) {
    const StoryUtility::State state = CommonStoryData::Of(*story).state;
    if (state == StoryUtility::Locked) {
      if (std::exchange(isLocked, true)) continue;
      progress.next = story->EventStoryId;
      progress.missingPoints = std::max(0, story->UnlockTargetNum - points);
    } else if (!isUnread) {
      progress.current = story->EventStoryId;
      isUnread = state == StoryUtility::New;
    }
  }
  return progress;
}

EventStoryMode EventStoryUtility::GetCurrentEventStoryMode(int storyId) {
  const EventData event = EventUtility::FindCurrentEventData();  // until its results are no longer shown
  const auto& events = MasterDataDatabase::FetchAll<&MasterEventStory::EventStoryId>(storyId);
  const bool isNow = EventEnumUtility::IsPlayableEventState(event.GetEventState()) &&
                     std::ranges::any_of(events, [=](auto* story) { return story->EventId == event.EventId; });
  return isNow ? EventStoryMode::EventNow : EventStoryMode::EventEnd;
}
std::string EventStoryUtility::GetUnlockText(const MasterEventStory& story, EventStoryMode mode) {
  return mode == EventStoryMode::EventEnd ? TextOf("WRD80001315") : story.UnlockText();
}
void EventStoryUtility::SortStoryEventList(std::vector<EventData>& events) {
  std::ranges::stable_sort(events, std::greater(), &EventData::StartTime);
}
}  // namespace Live
