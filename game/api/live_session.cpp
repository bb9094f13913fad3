#include "game/api/live_session.h"

#include "game/api/api_call_manager.h"
#include "game/api/records/shop/purchase.h"
#include "game/data/master/queries/common.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/in_game_live_parameter.h"

namespace Live {
static Ref<ApiCallManager> Calls() { return ApiCallManager::Instance(); }

static Ref<DataManager> running;  // the session whose live is running; the way back to the title ends both

bool LiveSession::IsRunning() { return bool(running); }
bool LiveSession::HasPlayer() { return !DataManager::Instance()->SharedSecurityKey.empty(); }

Task LiveSession::Start(BasicInGamePrepareData live, std::function<void(bool isStarted)> callback) {
  running = nullptr;
  const auto started = [=](auto&) {
    running = DataManager::Instance();
    callback(true);
  };
  return Calls()->LiveStart(std::move(live), started, [=](auto&) { callback(false); });
}

Task LiveSession::CountCoins() { return Calls()->PurchaseGetCoins(); }

Task LiveSession::Continue(int continues, std::function<void(bool isPaid)> callback) {
  Session<InGame::InGameData>().ContinueCount = continues + 1;
  return Calls()->LiveContinue(
      Session<InGameLiveParameter>().LivePlayId,
      MasterCommonUtility::GetNumber(MasterCommonKeyType::live_continue_cost), [=](auto&) { callback(true); },
      [=](auto&) { callback(false); });
}

Task LiveSession::End(InGame::StageClearType how, OnAnswer<Api::ResponseLivePlayFinish> counted, OnError refused) {
  running = nullptr;
  BasicInGamePrepareData live = Session<InGameLiveParameter>();
  InGame::InGameData play = Session<InGame::InGameData>();
  if (live.InGameType == InGameType::MV) {  // has neither a score nor a guest
    live.GuestData.reset();
    play = {};
  }
  return Calls()->LiveFinish(std::move(live), play, how, std::move(counted), std::move(refused));
}
Api::RequestLivePlayFinish LiveSession::ReportOf(const InGame::InGameData& play, InGame::StageClearType how) {
  using enum InGame::TimingResultType;
  return {.Score = play.Score,
          .StageClear = int(how),
          .FullCombo = play.IsFullCombo(),
          .Fever = play.IsFeverSuccess,
          .Combo = play.MaxComboCount,
          .NotesPerfect = play.GetTimingResultCounts(Perfect),
          .NotesGrate = play.GetTimingResultCounts(Great),
          .NotesGood = play.GetTimingResultCounts(Good),
          .NotesBad = play.GetTimingResultCounts(Bad),
          .NotesMiss = play.GetTimingResultCounts(Miss),
          .ContinueCount = play.ContinueCount};
}
}  // namespace Live
