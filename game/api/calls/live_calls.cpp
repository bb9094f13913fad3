// Endpoints of lives, events, stories and missions.
#include <algorithm>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/job.h"
#include "engine/safe_file.h"
#include "game/api/api_call_manager.h"
#include "game/api/api_manager.h"
#include "game/api/live_session.h"
#include "game/api/records/data/lives.h"
#include "game/api/records/live_play.h"
#include "game/api/records/mission.h"
#include "game/api/records/story.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/item_data.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/player_data.h"

namespace Live {
using namespace Api;

static auto Without(std::function<void()> finishCallback) {
  return [=](const auto&) {
    if (finishCallback) finishCallback();
  };
}

// Like the server, which need not be asked.
static void Refuse(const std::string& why, const OnError& errorCallback) {
  ApiCallManager::Instance()->ShowApiErrorDialog(why);
  if (errorCallback) errorCallback(why);
}

// ---- live

// The unit and the guest, as both requests have them.
template <class Request> static void SetUnit(Request& request, const BasicInGamePrepareData& live) {
  request.UnitNo = live.UnitData.UnitNo;
  request.MainPlayerCardList = ApiCallManager::GetPlayerCardList(live.UnitData.MainCardNoList);
  request.CostumeIdList = live.UnitData.CostumeIdList;
  request.SubPlayerCardList = ApiCallManager::GetPlayerCardList(live.subCardNoList);
  if (!live.GuestData) return;
  request.GuestKey = live.GuestData->GuestKey;
  request.GuestCardId = live.GuestData->CenterCardId;
  request.GuestCardLevel = live.GuestData->CenterCardLevel;
  request.GuestCardLimitBreak = live.GuestData->CenterCardLimitBreak;
}
static int FindHasRehearsalTicketId() {  // 0: the player has none
  for (const auto& item : Player().ItemList())
    if (item->ItemType == ItemType::RehearsalTicket && item->Count > 0) return item->ItemId;
  return 0;
}

Task ApiCallManager::UpdatePlayerMusicList(Done finishCallback, OnError errorCallback) {
  return CallTask({RequestLivePlayMusicList{}, Without(finishCallback)}, errorCallback);
}
Task ApiCallManager::LiveStart(BasicInGamePrepareData live, OnAnswer<ResponseLivePlayStart> finishCallback,
                               OnError errorCallback) {
  RequestLivePlayStart request{.LivePlayId = live.LivePlayId, .CostRateType = int(live.CostRate)};
  if (live.SelectedLivePlayOption == LivePlayOptionMode::Rehearsal) {
    request.RehearsalItemId = FindHasRehearsalTicketId();
    // Without a ticket the server would take the request for a live that costs energy.
    if (!request.RehearsalItemId) co_return Refuse("WRD3110011E", errorCallback);
  }
  SetUnit(request, live);
  co_await CallTask({request, finishCallback}, errorCallback);
}
Task ApiCallManager::LiveStart(int liveplayId, std::string guestKey, LivePlayOptionMode playOptionMode,
                               CostRateType costRate, OnAnswer<ResponseLivePlayStart> finishCallback,
                               OnError errorCallback) {
  BasicInGamePrepareData live = Session<BasicInGamePrepareData>();
  live.LivePlayId = liveplayId;
  live.SelectedLivePlayOption = playOptionMode;
  live.CostRate = costRate;
  if (live.GuestData || !guestKey.empty())
    (live.GuestData ? *live.GuestData : live.GuestData.emplace()).GuestKey = guestKey;
  return LiveStart(std::move(live), std::move(finishCallback), std::move(errorCallback));
}
Task ApiCallManager::LiveContinue(int liveplayId, int useCoinNum, OnAnswer<ResponseLivePlayContinue> finishCallback,
                                  OnError errorCallback) {
  const int count = Session<InGame::InGameData>().ContinueCount;
  co_await CallTask({RequestLivePlayContinue{liveplayId, useCoinNum, count}, finishCallback}, errorCallback);
}

namespace {
// The outcome of a live, on the device until the server has answered.
struct UncountedLive {
  int PlayerId = 0;
  int Logins = 0;  // that have sent it
  std::string Id;  // of the first attempt, so that the server counts it only once
  RequestLivePlayFinish Request;
  FIELDS(UncountedLive, PlayerId, Logins, Id, Request)

  static SafeFile File() {
    return SafeFile(Files::Saved("uncounted_live"), 0644, [](const std::string& text) {
      UncountedLive live;
      return FromJson(text, live);
    });
  }
  // If the program ends before that, the server recognizes the live.
  static void Remove() {
    RunInBackground(
        nullptr, [] { File().Remove(); }, nullptr);
  }
  static Task Save(UncountedLive live) {
    Answer<bool> isSaved;
    InBackground(
        &isSaved, [text = ToJson(live)] { return File().Write(text); }, std::function<void(bool)>(isSaved));
    if (!co_await isSaved) LogError("the outcome of the live cannot be saved");
  }
  ApiCall Call(OnAnswer<ResponseLivePlayFinish> finishCallback) const {
    ApiCall call(Request, std::move(finishCallback));
    call.firstId = Id;
    call.keep = [](const void* answer) {
      Remove();
      KeepAnswer<ResponseLivePlayFinish>(answer);
    };
    return call;
  }
};
}  // namespace

Task ApiCallManager::LiveFinish(BasicInGamePrepareData live, InGame::InGameData play, InGame::StageClearType how,
                                OnAnswer<ResponseLivePlayFinish> finishCallback, OnError errorCallback) {
  RequestLivePlayFinish request = LiveSession::ReportOf(play, how);
  request.LivePlayId = live.LivePlayId;
  for (const auto& member : live.characterUnitData) request.CharacterIdList.push_back(member.characterId);
  SetUnit(request, live);
  const UncountedLive uncounted{
      .PlayerId = DataManager::Instance()->PlayerId(), .Id = Device::NewId(), .Request = std::move(request)};
  co_await UncountedLive::Save(uncounted);
  co_await CallTask(uncounted.Call(finishCallback), [=](const std::string& messageId) {
    UncountedLive::Remove();
    if (errorCallback) errorCallback(messageId);
  });
}

// Nobody hears a refusal. The server also refuses a live that it has counted long ago.
Task ApiCallManager::CountLastLive() {
  constexpr int kMostLogins = 3;  // nobody is locked out by a report that always leads to the title
  std::string text;
  const SafeFile::State state = UncountedLive::File().Read(text);
  if (state == SafeFile::State::Missing || state == SafeFile::State::Unreadable) co_return;
  UncountedLive live;
  if (!FromJson(text, live) || live.PlayerId != DataManager::Instance()->PlayerId() || live.Logins++ >= kMostLogins)
    co_return UncountedLive::Remove();
  Answer<> over;
  co_await UncountedLive::Save(live);
  ApiCall call = live.Call([end = std::function<void()>(over)](auto&) { end(); });
  call.errorCallback = [end = std::function<void()>(over)](auto&, bool) {
    UncountedLive::Remove();
    end();
  };
  ApiManager::Instance()->Send(std::move(call));
  co_await over;
}
Task ApiCallManager::LivePlayRanking(int livePlayId, int page,
                                     std::function<void(const std::vector<PlayerLiveRanking>&)> finishCallback) {
  return CallTask({RequestLivePlayRanking{livePlayId, page}, [=](const ResponseLivePlayRanking& answer) {
                     finishCallback(answer.RankingDataList.value_or(std::vector<PlayerLiveRanking>()));
                   }});
}

// ---- events, stories and missions

Task ApiCallManager::MarathonEventHome(OnAnswer<ResponseMarathonEventHome> finishCallback, OnError errorCallback) {
  const int event = EventUtility::FindCurrentEventData().EventId;
  if (event) co_return co_await CallTask({RequestMarathonEventHome{event}, finishCallback}, errorCallback);
  Refuse("WRD3110016E", errorCallback);
}
Task ApiCallManager::MarathonEventPointRanking(
    int eventId, int upperRank, int lowerRank,
    std::function<void(const std::vector<MarathonEventRankingSummaryList>&)> complete) {
  return CallTask({RequestMarathonEventRankingSummaryList{eventId, upperRank, lowerRank},
                   [=](const ResponseMarathonEventRankingSummaryList& answer) {
                     complete(
                         answer.MarathonEventPointRankingList.value_or(std::vector<MarathonEventRankingSummaryList>()));
                   }});
}

// The first reading of an episode earns a reward, which the story screens show.
template <class Answer>
static OnAnswer<Answer> AfterReading(StoryCategory category, int storyId, OnAnswer<Answer> finishCallback) {
  return [=](const Answer& answer) {
    if (answer.FirstReadRewardFlag) Player().StoryFirstReadBonusInfo = StoryFirstReadBonusInfo{category, storyId};
    if (finishCallback) finishCallback(answer);
  };
}
Task ApiCallManager::StoryReadCharacter(int characterStoryId, Ids readTipsList,
                                        OnAnswer<ResponseStoryReadCharacter> finishCallback) {
  return CallTask({RequestStoryReadCharacter{characterStoryId, readTipsList},
                   AfterReading(StoryCategory::Character, characterStoryId, finishCallback)});
}
Task ApiCallManager::StoryReadEvent(int eventStoryId, Ids readTipsList,
                                    OnAnswer<ResponseStoryReadEvent> finishCallback) {
  return CallTask({RequestStoryReadEvent{eventStoryId, readTipsList},
                   AfterReading(StoryCategory::Event, eventStoryId, finishCallback)});
}

Task ApiCallManager::MissionUpdateList(Done finishCallback) {
  return CallTask({RequestMissionUpdateList{}, Without(finishCallback)});
}
Task ApiCallManager::MissionCheckNewFlag(std::set<MissionCategory> missionTabCategorys, Done finishCallback) {
  RequestMissionCheckNewFlag request;
  for (const MissionCategory category : missionTabCategorys) request.MissionCategoryList.push_back(int(category));
  return CallTask({request, Without(finishCallback)});
}
}  // namespace Live
