// What one screen leaves for the next: where a list opens, whom a page shows, what is still to be told. The session
// holds one of each; nothing here is kept on the device.
#pragma once

#include <array>
#include <deque>
#include <map>

#include "game/api/records/data/kinds.h"
#include "game/api/records/home.h"
#include "game/api/records/player.h"
#include "game/data/settings/setting_data.h"

namespace Live {
namespace Api {
struct ResponseLivePlayFinish;
struct ResponseLivePlayMusicList;
struct ResponseMarathonEventHome;
}  // namespace Api

// The last answers to these calls.
struct ApiResponseContainer {
  std::optional<Api::ResponsePlayerRegister> ResponsePlayerRegister;
  std::optional<Api::ResponseHomeLogin> ResponseHomeLogin;
};

struct OutGameData {
  Api::PlayerGuest SelectGuestData;  // the player whose profile is shown
};
struct MemberData {
  std::string SelectedTeamId;
};
struct FocusMusicSelectData {
  int livePlayId = 0;  // the song and its difficulty; 0: the first of the list
};
enum class ExchangeMode { None, Card, Ticket, Item };

// The settings screen while its timing is tried out in a live.
struct TmpHoldSettingData {
  enum class AdjustState { ManualSetting, AutoSetting };

  SettingData SaveData;  // as they are on the screen, not yet saved
  int SelectedCategory = 0, SelectedPage = 0;
  std::string SettingSceneName;  // the scene to which the live returns
  AdjustState AdjustRhythmTimingState = AdjustState::ManualSetting;
  int AdjustRhythmTimingValue = 0;  // frames, MinRhythmTiming to MaxRhythmTiming
};
NAMES(TmpHoldSettingData::AdjustState, ManualSetting, AutoSetting)

// The places at which the lists of stories open.
struct StoryData {
  enum class Category { One = 1, Card, Pair };
  struct CharacterStory {
    int focusTeamId = 0, focusCharacterId = 0;
    Category focusCategory = Category::One;
  };
  struct EventStory {
    int focusEventId = 0, focusStoryId = 0;
  };
  CharacterStory character;
  EventStory eventData;
};
NAMES(StoryData::Category, One, Card, Pair)

enum class LoginBonusType { NONE = -1, Daily = 1, Rookie, ComeBack, Event };
NAMES(LoginBonusType, NONE, Daily, Rookie, ComeBack, Event)
// The login bonuses that the player has reached and not yet seen.
struct LoginBonusData {
  std::map<LoginBonusType, std::deque<Api::HomeLoginBonusMasterInfo>> waiting;  // the oldest first

  void AddInfo(const Api::HomeLoginBonusInfo& info);
  const Api::HomeLoginBonusMasterInfo* GetInfo(LoginBonusType type) const;  // the next one, or none
  void RemoveInfo(LoginBonusType type);                                     // it has been shown
};

namespace EventEnum {
enum class EventType { NONE = -1, Marathon };
NAMES(EventType, NONE, Marathon)
}  // namespace EventEnum
// The standing of the player in the event of these days. EventUtility knows the event itself.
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

// Sizes of the five characters, for trials.
struct InGameDebugParameter {
  std::array<float, 5> CharacterHeadScale{}, CharacterBodyScale{};
};
}  // namespace Live
