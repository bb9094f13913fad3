// Actions of state machines for stories.
#include "engine/machine.h"
#include "game/data/master/queries/stories.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/settings/local_data_manager.h"
#include "game/screens/story/character_story_select.h"
#include "game/screens/story/event_story_utility.h"
#include "game/screens/story/story_rewards.h"
#include "game/ui/then.h"

namespace Live {
// ---- all stories

ACTION(LIVE_StoryUtility_ExecuteAdventure, StoryCategory _storyCategory, int _storyId, bool _isVoice,
       const std::string& _endSceneName) {
  // Stays false for a story whose row is not found, so such a story still starts, only without the
  // mark that it continues.
  bool isContinued = false;
  // The parameter is `const auto*` so that one lambda can take whatever row type each lookup
  // returns. The null check comes first because a lookup may find nothing.
  const auto take = [&](const auto* story) { isContinued = story && story->ContinuedFlag; };
  switch (_storyCategory) {
    // Leaves the whole action and not just the switch, so no adventure starts without a category.
    case StoryCategory::NONE: return;
    // This lookup takes the server's time as well as the id. The other categories are found by id
    // alone.
    case StoryCategory::Event: take(MasterEventStoryUtility::FetchOne(_storyId, ServerClock::CurrentTimeNum())); break;
    case StoryCategory::Character: take(MasterCharacterStoryUtility::FetchOne(_storyId)); break;
    case StoryCategory::Main:
    case StoryCategory::Sub: take(MasterMainStoryUtility::FetchOne(_storyId)); break;
  }
  // The category goes along with the id because Main and Sub share one table here but still start
  // as different categories.
  StoryUtility::ExecuteAdventure(_storyCategory, _storyId,
                                 {.isVoice = _isVoice, .endSceneName = _endSceneName, .toBeContinued = isContinued});
}
// Shows the reward for the last story of an idol or an event, if the player has not seen it yet.
STAYING_ACTION(LIVE_DataManager_StoryData_CheckFirstReadBonus, StoryCategory _checkStoryCategory,
               EventName _finishEvent) {
  // The event is sent only after the task of the bonus has ended. The lambda copies the event's
  // name, since it runs after this body has returned.
  StartTask(Then(ShowFirstReadBonus(_checkStoryCategory), [=, this] { Send(_finishEvent); }));
}

// ---- the stories of the idols

ACTION(InitSceneAction, OwnerObject obj) { obj.Get<CharacterStorySelect>()->Init(); }
ACTION(BoardInAnimAction, OwnerObject obj) { obj.Get<CharacterStorySelect>()->TweenSliderBoard(); }
ACTION(LoadTeamIdAction, int& teamId) {
  teamId = LocalDataManager::Instance()->localData.characterStoryLocalSave.iniTeamId;
}
ACTION(SendTeamIdAction, OwnerObject obj, int teamId) {
  Choose<StoryTeam>(teamId);
  obj.Get<CharacterStorySelect>()->UpdateTeam(teamId);
}
ACTION(SendCategoryAction, OwnerObject obj, StoryData::Category category) {
  obj.Get<CharacterStorySelect>()->UpdateCategory(category);
}

// ---- the stories of an event

ACTION(LIVE_EventData_GetStoryData, [[maybe_unused]] int _eventId, int& _prologueEventStoryId,
       int& _epilogueEventStoryId, std::vector<int>& _chapterEventStoryIdList) {
  // The parts are those of the event that FindCurrentEventData gives. The id that the machine
  // passes has no influence on them.
  const EventStoryParts parts = EventStoryUtility::PartsOf(EventUtility::FindCurrentEventData().EventId);
  _prologueEventStoryId = parts.prologue;
  _epilogueEventStoryId = parts.epilogue;
  _chapterEventStoryIdList = parts.chapters;
}
// The next episode, and the points that are missing for the next chapter.
ACTION(LIVE_DataManager_EventPrepareData_GetStoryData, int _eventId, int& _currentEventStoryId, int& _nextEventStoryId,
       int& _shortageNextStoryPoint) {
  const EventPrepareData& own = Session<EventPrepareData>();
  // The points in the session belong to one event. If the session holds event 12 with 500 points
  // and event 13 is asked for, the progress is worked out from 0 points.
  const EventStoryProgress progress = EventStoryUtility::ProgressOf(_eventId, own.EventId == _eventId ? own.Point : 0);
  _currentEventStoryId = progress.current;
  _nextEventStoryId = progress.next;
  _shortageNextStoryPoint = progress.missingPoints;
}
}  // namespace Live
