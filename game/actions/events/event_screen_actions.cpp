// Actions of state machines for the running event: its screen, its song, and the rows of its rewards.
#include "engine/machine.h"
#include "game/app/flow/popups/songs/cost_rate_popup.h"
#include "game/data/master/queries/songs.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/session.h"
#include "game/screens/event_way.h"
#include "game/screens/events/event_intro.h"
#include "game/screens/events/event_reward_lists.h"
#include "game/ui/then.h"

namespace Live {
// Decides by the present state of the event, as the one that the machine knows may be old.
STAYING_ACTION(LIVE_EventData_ChangeSceneToEventTop, int _eventId, [[maybe_unused]] EventState _eventState,
               EventName _endEvent) {
  // The id alone is passed on. The end event is sent when the change of scene calls back, so the
  // machine stays in this state until then.
  EventUtility::ChangeSceneToEventTop(_eventId, While(this, [=, this] { Send(_endEvent); }));
}
// Both are 0 without a running event or without a song of its own.
ACTION(LIVE_EventData_GetMusicData, int& _eventId, int& _musicID) {
  // An id of 0 means that no event is running. The table is then not asked at all, so a row with
  // event id 0 cannot be taken for the event's song.
  const int event = EventUtility::FindCurrentEventData().EventId;
  const auto* const song = event ? MasterDataDatabase::FetchOne<&MasterMusic::EventId>(event) : nullptr;
  // A running event 12 without a song also gives 0 here, so this output does not tell whether an
  // event is running.
  _eventId = song ? event : 0;
  _musicID = song ? song->MusicId : 0;
}
// Opens the pages that explain the running event. With `_callReadEnd` the player has read them.
ACTION(LIVE_DataManager_EventPrepareData_GetIntroData, int& _eventId, int& _firstIndex, std::vector<int>& _noList,
       std::vector<std::string>& _textList, int& _count, bool _callReadEnd) {
  const EventData event = EventUtility::FindCurrentEventData();
  EventPrepareData& own = Session<EventPrepareData>();
  // The pages are chosen by the state of reading as it is now. That is why the reading is noted
  // only at the end, after the data has been taken.
  const EventIntroData data = FindEventIntroData(event, own.EventRuleState);
  _eventId = event.EventId;
  _firstIndex = data.firstIndex;
  _count = int(data.pages.size());
  // Both lists are filled anew in step: entry i of the numbers belongs to entry i of the texts,
  // and `_count` is the length of both.
  _noList.clear();
  _textList.clear();
  for (const MasterMarathonRule* const page : data.pages) {
    _noList.push_back(page->RuleNo);
    _textList.push_back(page->Text());
  }
  // Without this flag the action only looks, and the player's state of reading remains as it was.
  if (_callReadEnd) own.EventRuleReaded();
}
STAYING_ACTION(LIVE_EventMusicCostRatePopup_Open, OwnerObject eventMusicCostRatePopup, int useCost,
               MusicCategory musicCondition, CostRateType costType, Out<CostRateType> getCostType,
               EventName decideEvent, EventName cancelEvent) {
  // The rate is stored before the event is sent, because the state that the event leads to may
  // read it at once. On cancelling, the variable is not written.
  const auto decide = While(this, [=, this](CostRateType rate) {
    getCostType = rate;
    Send(decideEvent);
  });
  eventMusicCostRatePopup.Get<EventMusicCostRatePopup>()->Open(useCost, musicCondition, costType, decide,
                                                               While(this, [=, this] { Send(cancelEvent); }));
}

// ---- rewards

template <class List> static auto& Taps(const OwnerObject& list, bool isLong) {
  // The result refers to the tap action inside the view and not to the local `view`, so it stays
  // valid after the return for as long as the list itself exists.
  const Ref<List> view = list.Get<List>();
  return isLong ? view->LongTapAction : view->NormalTapAction;
}
STAYING_ACTION(LIVE_EventRewardList_PointAchieve_OnTapCell, OwnerObject _scrollView, bool _longTap,
               EventName _onTapEvent, Out<Ref<GameObject>> _tapCell) {
  // The variable receives the cell's object, which is the form that the action for reading a row
  // takes. It is written before the event, so that the next state finds the row that was tapped.
  // Nothing here finishes the action; only the event leads on.
  Taps<EventPointAchieveScroll>(_scrollView, _longTap).Add(this, [=, this](const Ref<EventPointAchieveCell>& cell) {
    _tapCell = cell->Object();
    Send(_onTapEvent);
  });
}
STAYING_ACTION(LIVE_EventRewardList_PointRanking_OnTapCell, OwnerObject _scrollView, bool _longTap,
               EventName _onTapEvent, Out<Ref<GameObject>> _tapCell) {
  // Works like the action above, but with the scroll and cell types of the ranking, whose rows
  // hold other data.
  Taps<EventPointRankingScroll>(_scrollView, _longTap).Add(this, [=, this](const Ref<EventPointRankingCell>& cell) {
    _tapCell = cell->Object();
    Send(_onTapEvent);
  });
}
// Reads the values of a row. An empty row changes no variable.
ACTION(LIVE_EventRewardList_PointAchieve_GetCellData, OwnerObject _scrollView, Ref<GameObject> _cell,
       int& _pointRewardNo, int& _point, int& _loopRewardPoint, int& _loopRewardEndPoint, ItemType& _rewardType,
       int& _rewardId, int& _rewardCount) {
  // An unset `_cell` must not be dereferenced, so a null cell is handed to the list instead. If
  // the list has no data for it, the action logs that and returns.
  const auto* const reward =
      _scrollView.Get<EventPointAchieveScroll>()->GetDataByCell(_cell ? _cell->Get<EventPointAchieveCell>() : nullptr);
  if (!reward) return LogError("data is null");
  _pointRewardNo = reward->PointRewardNo;
  _point = reward->Point;
  _loopRewardPoint = reward->LoopRewardPoint;
  _loopRewardEndPoint = reward->LoopRewardEndPoint;
  _rewardType = ItemType(reward->RewardType);
  _rewardId = reward->RewardId;
  _rewardCount = reward->RewardCount;
}
// The action below gives Rank for a head row and Reward for the others. It does not give None,
// which leaves that value free for a variable that was not filled yet.
enum class EventPointRankingCategory { None, Rank, Reward };
NAMES(EventPointRankingCategory, None, Rank, Reward)
ACTION(LIVE_EventRewardList_PointRanking_GetCellData, OwnerObject _scrollView, Ref<GameObject> _cell,
       EventPointRankingCategory& _category, int& _rankMax, int& _rankMin, ItemType& _itemType, int& _itemId,
       int& _itemCount) {
  // All values are copied for both kinds of row, so a machine should look at `_category` before it
  // uses the rank or the item.
  const EventRankRow* const row =
      _scrollView.Get<EventPointRankingScroll>()->GetDataByCell(_cell ? _cell->Get<EventPointRankingCell>() : nullptr);
  if (!row) return LogError("data is null");
  _category = row->isHead ? EventPointRankingCategory::Rank : EventPointRankingCategory::Reward;
  _rankMax = row->rankMax;
  _rankMin = row->rankMin;
  _itemType = row->itemData.itemType;
  _itemId = row->itemData.itemId;
  _itemCount = row->itemData.itemCount;
}
}  // namespace Live
