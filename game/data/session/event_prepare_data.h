// The standing of the player in the event of these days, as the game server last told it. EventUtility knows the event
// itself.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/data/config/game_enums.h"

namespace Live {
namespace Api {
struct ResponseHomeAccess;
struct ResponseHomeLogin;
struct ResponseLivePlayFinish;
struct ResponseLivePlayMusicList;
struct ResponseMarathonEventHome;
}  // namespace Api

namespace EventEnum {
enum class EventType { NONE = -1, Marathon };
NAMES(EventType, NONE, Marathon)
}  // namespace EventEnum
struct EventPrepareData {
  int EventId = 0;  // 0: no event
  EventEnum::EventType EventType = EventEnum::EventType::NONE;
  int PointRank = 0, Point = 0;
  int EventItemCount = 0;
  int EventItemOverCount = 0;  // items of the daily reward for which there was no room
  std::vector<int> RankingRewardNoList, PointRewardNoList;
  int PointRewardLastPoint = 0;  // at which the last live's last reward is reached
  EventState EventTopSceneState = EventState::NotYet;
  int EventTopSceneEventId = 0;
  Live::EventRuleState EventRuleState = Live::EventRuleState::AfterRead;
  bool DailyCheckJoinRewardFlag = false;  // the daily reward is still to be shown
  bool CheckResultView = false;           // so is the final result
  bool EventResultErrorFlag = false;      // the last live did not count for the event
  bool WentWaitResult = false;            // the final result is not out yet

  void Init();  // when the event is over
  // An event has rules for each of its halves.
  bool IsEventRuleUnread() const;
  void EventRuleReaded();

  // What these answers tell about the event. The first one after a change of the event only clears the old one.
  void SetData(const Api::ResponseHomeLogin& answer);
  void SetData(const Api::ResponseHomeAccess& answer);
  void SetData(const Api::ResponseMarathonEventHome& answer);
  void SetData(const Api::ResponseLivePlayMusicList& answer);
  void SetData(const Api::ResponseLivePlayFinish& answer);

 private:
  bool InitBasicEventInfo();
};
}  // namespace Live
