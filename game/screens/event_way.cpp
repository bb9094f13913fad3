#include "game/screens/event_way.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/master/queries/stories.h"
#include "game/data/player/events/event_data.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/player_data.h"
#include "game/data/texts/message_manager.h"
#include "game/story/story_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
static void Tell(const char* title, const std::string& text, std::function<void()> then = nullptr) {
  CommonPopup::Create()->Tell(TextOf(title), text, std::move(then));
}

// The calendar has every event; it stands in while an event's own screen is missing.
static void LeadTo(const char* scene) {
  const Ref<GameManager> manager = GameManager::Instance();
  manager->ChangeScene(manager->IsThere(scene) ? scene : "EventCalendarScene");
}

static EventStoryData FindPrologue(int eventId) {
  for (const EventStoryData& story : EventStoryData::CreateAllStoryData(Player().PlayerEventStoryList))
    if (story.Master->EventId == eventId && story.Master->UnlockCondition == int(EventStoryUnlockCondition::Prologue))
      return story;
  return {};
}
// A player who comes for the first time reads the first story.
static void Enter(int eventId) {
  const EventStoryData prologue = FindPrologue(eventId);
  if (!prologue.Master || prologue.Player.State != StoryUtility::New) return LeadTo("EventMarathonTopScene");
  const int story = prologue.Master->EventStoryId;
  StoryUtility::ExecuteAdventure(StoryCategory::Event, story,
                                 {.isVoice = StoryUtility::ReadsWithVoices(StoryCategory::Event, story),
                                  .endSceneName = "EventMarathonTopScene",
                                  .toBeContinued = prologue.Master->ContinuedFlag != 0});
}

void EventUtility::ChangeSceneToEventTop(int eventId, std::function<void()> end) {
  const EventData current = FindCurrentEventData();
  const auto finish = [end = std::move(end)] {
    if (end) end();
  };
  if (!current.EventId) return Tell("WRD80001235", TextOfEnd(eventId), finish);
  const EventState state = eventId == current.EventId ? GetEventState(eventId) : EventState::End;
  Session<EventPrepareData>().EventTopSceneState = state;
  Session<EventPrepareData>().EventTopSceneEventId = eventId;
  const auto ask = [finish](std::function<void()> then) {
    const Ref<ApiCallManager> server = ApiCallManager::Instance();
    server->StartApiCall(server->MarathonEventHome([then = std::move(then)](const auto&) { then(); },
                                                   [finish](const std::string&) { finish(); }));
  };
  switch (state) {
    case EventState::Result:
      return ask([=] {
        LeadTo(Session<EventPrepareData>().CheckResultView ? "EventMarathonTopResultScene" : "EventMarathonTopScene");
        finish();
      });
    case EventState::WaitResult: Tell("WRD80001231", TextOf("WRD80001232")); return finish();
    case EventState::NowOpen:
    case EventState::NowOpen_After: {
      const auto open = [=] {
        Enter(eventId);
        finish();
      };
      return FindPrologue(eventId).Player.State != StoryUtility::Locked ? open() : ask(open);  // the answer releases it
    }
    default:
      Tell("WRD80001235", TextOfEnd(eventId), [=] {
        GameManager::Instance()->ChangeScene("HomeScene");
        finish();
      });
  }
}
}  // namespace Live
