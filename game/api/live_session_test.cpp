#include "game/api/live_session.h"

#include "engine/files.h"
#include "game/api/api_manager.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/player_data.h"
#include "testing/api_calls.h"
#include "testing/prepared_live.h"

namespace Live {
namespace {
using InGame::StageClearType;

struct LiveSessions : ApiWay {
  void SetUp() override {
    ApiWay::SetUp();
    LogIn();
    PrepareLive();
  }
  bool Start() {
    bool isStarted = false;
    Does(LiveSession::Start(Session<BasicInGamePrepareData>(), [&](bool is) { isStarted = is; }));
    Session<InGameLiveParameter>().LoadPrepareData(Session<BasicInGamePrepareData>());
    return isStarted;
  }
  void Play() { Session<InGame::InGameData>() = kEasyPlay; }
  bool End(StageClearType how) {
    bool isCounted = false;
    Does(LiveSession::End(how, [&](auto&) { isCounted = true; }), 10);
    return isCounted;
  }
  // The program ends and starts again.
  void Restart() {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
    api = ApiCallManager::Instance();
    session = DataManager::Instance();
    const std::vector<Step> steps = Steps();
    ASSERT_TRUE(Does(steps[0].call()) && Does(steps[1].call()));
    ASSERT_TRUE(Does(ApiManager::Instance()->NativeSessionTask()));
    ASSERT_TRUE(Does(api->HomeLogin()));
  }
  int Clears() {
    const auto* best = game->Of(session->PlayerId()).Find<PlayerLivePlay>(kEasy);
    return best ? best->StageClearCount : 0;
  }
};

TEST_F(LiveSessions, TakeTheirPriceAndGiveTheirReward) {
  PlayerGuestSummary guest;
  ASSERT_TRUE(Does(api->GuestSummaryList(kEasy, [&](auto& answer) { guest = answer.GuestSummaryList->at(0); })));
  Session<BasicInGamePrepareData>().GuestData = guest;
  ASSERT_TRUE(Start());
  EXPECT_EQ(session->PlayerStamina(), 34);
  bool isPaid = false;
  for (const int continues : {0, 1}) {
    ASSERT_TRUE(Does(LiveSession::CountCoins()));
    ASSERT_TRUE(Does(LiveSession::Continue(continues, [&](bool is) { isPaid = is; })));
    EXPECT_TRUE(isPaid);
  }
  EXPECT_EQ(Player().PlayerCoinInfo.TotalCoin, 460);
  Play();
  Session<InGame::InGameData>().ContinueCount = 2;
  EXPECT_TRUE(End(StageClearType::Clear));
  EXPECT_GT(Player().PlayerInfo.FriendPoint, 0) << "for the guest";
  EXPECT_EQ(Clears(), 1);
  EXPECT_TRUE(player.read.empty()) << player.Last();

  ASSERT_TRUE(Start());
  Session<InGame::InGameData>() = {.Score = 100};
  EXPECT_TRUE(End(StageClearType::Retire));
  EXPECT_EQ(Clears(), 1);
  ASSERT_TRUE(Does(LiveSession::Continue(0, [&](bool is) { isPaid = is; })));
  EXPECT_FALSE(isPaid) << "it is over";
}

TEST_F(LiveSessions, WithoutATicketARehearsalIsRefusedInPlaceOfALiveThatCostsEnergy) {
  Session<BasicInGamePrepareData>().SelectedLivePlayOption = LivePlayOptionMode::Rehearsal;
  const int energy = session->PlayerStamina();
  for (int left = game->Of(session->PlayerId()).Count(ItemType::RehearsalTicket, 20000001); left; --left)
    EXPECT_TRUE(Start());
  EXPECT_TRUE(player.read.empty()) << player.Last();
  EXPECT_FALSE(Start());
  EXPECT_FALSE(player.read.empty());
  EXPECT_EQ(session->PlayerStamina(), energy);
}

// Whether the report or the answer to it was lost.
TEST_F(LiveSessions, AreCountedOnceAfterARestart) {
  const auto local = LocalDataManager::Instance();
  local->SaveWith([&] { local->FlagSaveManager().FlagOn("IsCameHomeScene", {true}); });  // so he hears of missions
  int clears = 0;
  for (const server::Faults& fault : {server::Faults{.status = 503}, server::Faults{.cutAfter = 0}}) {
    PrepareLive();
    ASSERT_TRUE(Start());
    Play();
    server::Faults always = fault;
    always.path = "/api/liveplay/finish";
    game->server.SetFaults(always);
    EXPECT_FALSE(End(StageClearType::Clear));
    game->server.SetFaults({.times = 0});
    Files::Write(Files::Saved("uncounted_live"), "damaged");
    Restart();
    EXPECT_EQ(Clears(), ++clears);
    const server::Player& own = game->Of(session->PlayerId());
    EXPECT_EQ(Player().PlayerInfo.Exp, own.info.Exp);
    EXPECT_FALSE(own.state.ToldMissions.empty());
    EXPECT_EQ(Player().MissionClearPopupInfoList.size(), own.state.ToldMissions.size()) << "he hears of each once";
    Restart();
    EXPECT_EQ(Clears(), clears);
  }
}

TEST_F(LiveSessions, AReportThatAlwaysFailsLocksNobodyOut) {
  ASSERT_TRUE(Start());
  Play();
  game->server.SetFaults({.path = "/api/liveplay/finish", .status = 503});
  EXPECT_FALSE(End(StageClearType::Clear));
  int logins = 0;
  while (!Does(api->HomeLogin()) && logins < 10) ++logins;
  EXPECT_EQ(logins, 3);
}
}  // namespace
}  // namespace Live
