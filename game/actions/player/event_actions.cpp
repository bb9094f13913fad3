// Actions of state machines that show events and their stories.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/player/events/event_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"

namespace Live {
namespace {
// Tells about the present event, or about the one whose id is given.
template <bool isGiven> class TellEvent final : public Action {
  // With a given id the field is both read and written: OnEnter looks up the event by it and then
  // stores the id of the event that was found. Without one it is an output alone.
  FIELDS_OF(TellEvent, Action, _eventId, _eventType, _eventState, _eventBannerCategory, _eventName, _eventItemName,
            _joinItemRewardType, _joinItemRewardId, _joinItemRewardCount, _spanText)
  std::conditional_t<isGiven, InOut<int>, Out<int>> _eventId;
  Out<EventEnum::EventType> _eventType;
  Out<EventState> _eventState;
  Out<int> _eventBannerCategory;  // 3: the results are there, 2: the players wait for them, 1: otherwise
  Out<std::string> _eventName, _eventItemName;
  Out<ItemType> _joinItemRewardType;
  Out<int> _joinItemRewardId, _joinItemRewardCount;
  Out<std::string> _spanText;

  After OnEnter() override {
    EventData event;
    if constexpr (isGiven) event = EventUtility::FindEventData(*_eventId);
    else event = EventUtility::FindCurrentEventData();
    // An id of 0 means that there is no event. It counts as ended, without a question to
    // EventUtility.
    const EventState state = event.EventId ? EventUtility::GetEventState(event.EventId) : EventState::End;
    _eventId = event.EventId;
    _eventType = event.EventType();
    _eventState = state;
    // States other than Result and WaitResult give 1, and so does a missing event, because its
    // state was set to End above.
    _eventBannerCategory = state == EventState::Result ? 3 : state == EventState::WaitResult ? 2 : 1;
    _eventName = event.EventId ? event.EventName() : "";
    _eventItemName = event.EventId ? event.EventItemName() : "";
    const ItemDataSimple reward = event.JoinItemReward();
    _joinItemRewardType = reward.itemType;
    _joinItemRewardId = reward.itemId;
    _joinItemRewardCount = reward.itemCount;
    const auto moment = [](int64_t time) { return Date{time, ServerClock::CurrentTimeSpan}; };
    // The span follows the phase. While the results are shown it runs from PlayEndTime to
    // ResultEndTime; in other states, WaitResult among them, it runs from StartTime to
    // PlayEndTime.
    const bool isOver = event.GetEventState() == EventState::Result;
    // Both times are shown with the time span of the server's clock, not that of the device. A
    // play time from 5 March 15:00 to 12 March 21:00 gives "3/5 15:00～3/12 21:00".
    _spanText = !event.EventId
                    ? ""
                    : Format("{0:M/d HH:mm}～{1:M/d HH:mm}", moment(isOver ? event.PlayEndTime : event.StartTime),
                             moment(isOver ? event.ResultEndTime : event.PlayEndTime));
    return Finished;
  }
};
using LIVE_EventData_GetData = TellEvent<false>;
using LIVE_EventData_GetDataById = TellEvent<true>;
REGISTER(LIVE_EventData_GetData)
REGISTER(LIVE_EventData_GetDataById)
}  // namespace

// The order matters: LIVE_PlayerData_GetEventStoryData casts the State of the player's story
// straight to this type, so 0 is UnRelease, 1 is UnRead and 2 is Readed.
enum class EventStoryReadState { UnRelease, UnRead, Readed };
NAMES(EventStoryReadState, UnRelease, UnRead, Readed)
ACTION(LIVE_PlayerData_GetEventStoryData, int _eventStoryId, EventStoryReadState& _readState) {
  const auto& stories = Player().PlayerEventStoryList;
  const auto story = std::ranges::find(stories, _eventStoryId, &Api::PlayerEventStory::EventStoryId);
  // A story without an entry in the player's list counts as not released, and this isn't logged,
  // since it is an ordinary case.
  _readState = story == stories.end() ? EventStoryReadState::UnRelease : EventStoryReadState(story->State);
}
}  // namespace Live
