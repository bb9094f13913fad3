// Actions of state machines for stories.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/master/queries/stories.h"
#include "game/data/session/data_manager.h"
#include "game/screens/story/event_story_utility.h"
#include "game/screens/story/story_rewards.h"
#include "game/screens/story/story_select_manager.h"
#include "game/ui/then.h"

namespace Live {
// ---- the main story's map

static void OnMap(auto work) {
  if (const Ref<StorySelectManager> manager = StorySelectManager::Instance()) work(*manager);
}
static StoryUtility::State StateAt(int place) {
  StoryUtility::State state = StoryUtility::Locked;
  OnMap([&](const StorySelectManager& map) {
    if (place >= 0 && place < int(map.CurrentEpisodeList.size())) state = map.CurrentEpisodeList[size_t(place)].state;
  });
  return state;
}
ACTION(LIVE_StorySelectManagerGetChapter, int& chapter) {
  OnMap([&](const StorySelectManager& map) { chapter = map.CurrentChapterNum; });
}
ACTION(LIVE_StorySelectManagerGetEpisode, int& episode) {
  OnMap([&](const StorySelectManager& map) { episode = map.CurrentEpisodeId; });
}
// `episodeNum` counts the chapter's episodes from 0 on.
ACTION(LIVE_StorySelectManagerGetLocked, int episodeNum, bool& isLock) {
  isLock = StateAt(episodeNum) == StoryUtility::Locked;
}
// True as soon as it may be read.
ACTION(LIVE_StorySelectManagerGetReaded, int episodeNum, bool& isRead) {
  isRead = StateAt(episodeNum) != StoryUtility::Locked;
}
ACTION(LIVE_StorySelectManagerGetUnlockLength, int& unlockLength) {
  OnMap([&](const StorySelectManager& map) { unlockLength = map.GetUnlockLength(); });
}
ACTION(LIVE_StorySelectManagerGetUnlockRate, float& unlockRate) {
  OnMap([&](const StorySelectManager& map) { unlockRate = map.GetUnlockRate(); });
}

// ---- all stories

ACTION(LIVE_StoryUtility_ExecuteAdventure, StoryCategory _storyCategory, int _storyId, bool _isVoice,
       const std::string& _endSceneName) {
  bool isContinued = false;
  const auto take = [&](const auto* story) { isContinued = story && story->ContinuedFlag; };
  switch (_storyCategory) {
    case StoryCategory::NONE: return;
    case StoryCategory::Event: take(MasterEventStoryUtility::FetchOne(_storyId)); break;
    case StoryCategory::Character: take(MasterCharacterStoryUtility::FetchOne(_storyId)); break;
    case StoryCategory::Main:
    case StoryCategory::Sub: take(MasterMainStoryUtility::FetchOne(_storyId)); break;
  }
  StoryUtility::ExecuteAdventure(_storyCategory, _storyId,
                                 {.isVoice = _isVoice, .endSceneName = _endSceneName, .toBeContinued = isContinued});
}
// Shows the reward for the last story of an idol or an event, if the player has not seen it yet.
STAYING_ACTION(LIVE_DataManager_StoryData_CheckFirstReadBonus, StoryCategory _checkStoryCategory,
               EventName _finishEvent) {
  StartTask(Then(ShowFirstReadBonus(_checkStoryCategory), [=, this] { Send(_finishEvent); }));
}

// ---- the stories of an event

ACTION(LIVE_EventData_GetStoryData, int& _prologueEventStoryId, int& _epilogueEventStoryId,
       std::vector<int>& _chapterEventStoryIdList) {
  const EventStoryParts parts = EventStoryUtility::PartsOf(EventUtility::FindCurrentEventData().EventId);
  _prologueEventStoryId = parts.prologue;
  _epilogueEventStoryId = parts.epilogue;
  _chapterEventStoryIdList = parts.chapters;
}
// The next episode, and the points that are missing for the next chapter.
ACTION(LIVE_DataManager_EventPrepareData_GetStoryData, int _eventId, int& _currentEventStoryId, int& _nextEventStoryId,
       int& _shortageNextStoryPoint) {
  const EventPrepareData& own = DataManager::Instance()->EventPrepareData;
  const EventStoryProgress progress = EventStoryUtility::ProgressOf(_eventId, own.EventId == _eventId ? own.Point : 0);
  _currentEventStoryId = progress.current;
  _nextEventStoryId = progress.next;
  _shortageNextStoryPoint = progress.missingPoints;
}
}  // namespace Live
