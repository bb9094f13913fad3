// What one screen leaves for the next: where a list opens, whom a page shows, what is still to be told. The session
// holds one of each; nothing here is kept on the device.
#pragma once

#include <array>
#include <deque>

#include "game/api/records/home.h"
#include "game/api/records/player.h"
#include "game/data/settings/setting_data.h"

namespace Live {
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

// The login bonuses that the player has reached and not yet seen, the oldest first.
struct LoginBonusData {
  std::deque<Api::HomeLoginBonusMasterInfo> dailyInfoList, rookieInfoList, comeBackInfoList, eventInfoList;
};

// The standing of the player in the event of these days.
struct EventPrepareData {
  enum class EventKind { NONE = -1, Marathon };

  int EventId = 0;  // 0: no event
  EventKind EventType = EventKind::NONE;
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
};

// Sizes of the five characters, for trials.
struct InGameDebugParameter {
  std::array<float, 5> CharacterHeadScale{}, CharacterBodyScale{};
};
}  // namespace Live
