// Devices that send what the game never would.
#include <thread>

#include "engine/value.h"
#include "game/api/records/card.h"
#include "game/api/records/friend.h"
#include "game/api/records/guest.h"
#include "game/api/records/marathon_event.h"
#include "game/api/records/member.h"
#include "game/api/records/member_note.h"
#include "game/api/records/mission.h"
#include "game/api/records/present.h"
#include "game/api/records/shop/exchange.h"
#include "game/api/records/shop/gacha.h"
#include "game/api/records/shop/purchase.h"
#include "game/api/records/shop/shop.h"
#include "game/api/records/shop/test_store.h"
#include "game/api/records/story.h"
#include "game/api/records/title.h"
#include "game/api/records/tutorial.h"
#include "game/api/records/web_view.h"
#include "game/data/master/tables/songs.h"
#include "testing/game_client.h"

namespace server {
namespace {
std::string Replaced(std::string text, const std::string& from, const std::string& to) {
  for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
  return text;
}

struct HostileCalls : testing::Test {
  TestGame game;
  TestClient client{game}, other{game};
  bool HasFailed() const { return client.result < 0 || client.result == int(Error::Failed); }

  // All numbers and texts are `value`, and all lists contain it twice.
  template <class Request> void Try(const std::string& value) {
    std::string json = Replaced(ToJson(Request{}), ":0", ":" + value);
    json = Replaced(Replaced(json, "\"\"", "\"" + value + "\""), "[]", "[" + value + "," + value + "]");
    client.Send(std::string(EndPoint<Request>::path), json);
    EXPECT_FALSE(HasFailed()) << EndPoint<Request>::path << " " << json;
  }
  template <class... Requests> void TryAll(const std::string& value) { (Try<Requests>(value), ...); }
  std::string Possessions(TestClient& of) {
    const auto login = *of.Call(RequestHomeLogin{});
    return ToJson(login.PlayerInfo) + ToJson(login.PlayerCardList) + ToJson(login.PlayerUnitList) +
           ToJson(login.PlayerItemList) + ToJson(login.PlayerCoinInfo);
  }
};

TEST_F(HostileCalls, HarmNobody) {
  client.Call(RequestHomeLogin{});
  other.Call(RequestHomeLogin{});
  const std::string before = Possessions(other);
  for (const std::string& value : {std::string("-1"), std::string("1"), std::string("2147483647"),
                                   std::string("-2147483648"), std::to_string(other.id)}) {
    TryAll<RequestCardEvolve, RequestCardLimitBreak, RequestCardProtect, RequestCardSell, RequestCardSetFavoriteUnit,
           RequestCardStrengthen, RequestCardUpdateUnit, RequestExchangeExchange, RequestFriendAccept,
           RequestFriendCancel, RequestFriendCancelFavorite, RequestFriendDeny, RequestFriendFavorite,
           RequestFriendRemove, RequestFriendSearch, RequestGachaLotByCoin, RequestGachaDiscountLot,
           RequestGachaLotByPoint, RequestGachaLotByTicket, RequestHomeInformation, RequestHomeCheck,
           RequestLivePlayStart, RequestLivePlayContinue, RequestLivePlayFinish, RequestLivePlayRanking,
           RequestMarathonEventHome, RequestMarathonEventRankingSummaryList, RequestMarathonHighScoreRanking,
           RequestMarathonScoreRanking, RequestMemberCharacter, RequestMemberCostume, RequestMemberCostumeTrade,
           RequestMemberFriendship, RequestMemberFun, RequestMemberList, RequestMemberPresent, RequestMemberWear,
           RequestMemberNoteRead, RequestMissionCheckNewFlag, RequestMissionReward, RequestPlayerUpdateIntro,
           RequestPlayerUpdateName, RequestPresentReceive, RequestPresentReceiveAll, RequestPurchaseReceipt,
           RequestTestStoreBuy, RequestShopExpandCardBox, RequestShopStaminaByCoin, RequestShopStaminaByItem,
           RequestStoryItemUnlock, RequestStoryReadMain, RequestStoryReadCharacter, RequestStoryReadEvent,
           RequestTitleList, RequestTitleUpdate, RequestWebViewGachaRateInfo>(value);
    const auto login = client.Call(RequestHomeLogin{});
    ASSERT_TRUE(login) << client.result;
    for (const int left : {login->PlayerCoinInfo->FreeCoin, login->PlayerCoinInfo->PaidCoin, login->PlayerInfo->Money,
                           login->PlayerInfo->Stamina, login->PlayerInfo->FriendPoint})
      EXPECT_GE(left, 0) << value;
    for (const PlayerItem& item : *login->PlayerItemList) EXPECT_GE(item.Count, 0) << value;
    EXPECT_LE(login->PlayerCoinInfo->TotalCoin, 1000) << value;
  }
  EXPECT_EQ(Possessions(other), before);
}

// A player may have lost his id, his token or both.
TEST_F(HostileCalls, WhoeverCallsBeforeTheLoginIsAnswered) {
  const int known = client.id;
  const std::string good = client.token, session = ToJson(RequestPlayerNativeSession{client.session.nativeSessionId});
  for (const int id : {-1, 0, std::numeric_limits<int>::min(), std::numeric_limits<int>::max(), other.id})
    for (const std::string& token : {good, other.token, std::string(), std::string("'")})
      for (const std::string& json : {session, std::string("{}"), std::string("null"), std::string()})
        for (const char* path : {"player/nativetoken", "player/migratecheck", "player/nativesession", "player/gettoken",
                                 "player/register", "home/login"}) {
          client.id = id;
          client.token = token;
          client.Send(path, json);
          EXPECT_FALSE(HasFailed()) << path << " " << id << " " << json;
        }
  client.Register();
  EXPECT_EQ(client.id, known);
  EXPECT_TRUE(client.Call(RequestHomeLogin{}));
}

TEST_F(HostileCalls, CardsThatWereSoldOnTheWayEarnNothing) {
  client.Call(RequestHomeLogin{});
  game.Change(client.id, [](Player& player) { player.Give({ItemType::Card, 10101, 1}); });
  const int card = 6;  // in no unit, and so for sale
  const RequestLivePlayStart start{
      .LivePlayId = kEasy, .UnitNo = 1, .MainPlayerCardList{{.CardNo = card}}, .CostRateType = 1};
  ASSERT_TRUE(client.Call(start));
  ASSERT_TRUE(client.Call(RequestCardSell{{card}}));
  client.Call(RequestLivePlayFinish{
      .LivePlayId = kEasy, .Score = 100, .StageClear = 1, .Combo = kEasyNotes, .NotesPerfect = kEasyNotes});
  EXPECT_EQ(client.result, int(Error::CardsWrong));
}

// Each result is that of a song with 100 notes.
TEST_F(HostileCalls, ResultsAgreeWithThemselvesAndWithTheUnit) {
  client.Call(RequestHomeLogin{});
  const auto finish = [&](RequestLivePlayFinish result) {
    game.Change(client.id, [](Player& player) { player.info.Stamina = 100; });
    client.Start(kEasy);
    result.LivePlayId = kEasy;
    result.StageClear = 1;
    client.Call(result);
    return Error(client.result);
  };
  constexpr int highest = 20'000;  // of this unit
  const struct {
    RequestLivePlayFinish result;
    Error answer;
  } cases[] = {
      {{.Score = highest, .Combo = 100, .NotesMiss = 100}, Error::NotesWrong},
      {{.Score = highest, .NotesMiss = 100}, Error::ScoreImpossible},
      {{.Score = 1, .Combo = 51, .NotesPerfect = 50, .NotesGood = 50}, Error::NotesWrong},
      {{.Score = highest * 9 / 10, .Combo = 5, .NotesGrate = 50, .NotesMiss = 50}, Error::ScoreImpossible},
      {{.Score = 60'000, .Fever = 1, .Combo = 100, .NotesPerfect = 100}, Error::ScoreImpossible},
      {{.Score = 0, .NotesMiss = 100}, Error{}},
      {{.Score = 6'000, .Combo = 50, .NotesPerfect = 50, .NotesMiss = 50}, Error{}},
  };
  for (const auto& [result, answer] : cases) EXPECT_EQ(finish(result), answer) << ToJson(result);
}

TEST(HostileDevices, ALiveTakesAsLongAsItsSong) {
  std::atomic<double> clock = 1000;
  TestGame game("0123456789abcdef", [&] { return clock.load(); });
  TestClient client(game);
  client.Call(RequestHomeLogin{});
  ASSERT_TRUE(client.Start(kEasy));
  RequestLivePlayFinish result{.LivePlayId = kEasy, .StageClear = 1, .Combo = 100, .NotesPerfect = 100};
  clock = clock + 60;
  EXPECT_FALSE(client.Call(result));
  EXPECT_EQ(client.result, int(Error::ScoreImpossible));
  clock = clock + 33;
  EXPECT_TRUE(client.Call(result)) << client.result;

  ASSERT_TRUE(client.Start(kEasy));
  result.StageClear = 3;
  EXPECT_TRUE(client.Call(result)) << "one can give up at any time";
}

TEST_F(HostileCalls, OnlyGuestsWhoWereOfferedCome) {
  client.Call(RequestHomeLogin{});
  const auto start = [&](const std::string& key) {
    client.Start(kEasy, key);
    return Error(client.result);
  };
  EXPECT_EQ(start("100038"), Error::RequestInvalid) << "the strongest of all";
  const std::string offered = client.Call(RequestGuestSummaryList{kEasy})->GuestSummaryList->back().GuestKey;
  EXPECT_EQ(start("100038"), Error::RequestInvalid);
  EXPECT_EQ(start(offered), Error{});
  EXPECT_EQ(start("nobody"), Error{}) << "a live without a guest";
}

TEST_F(HostileCalls, ALoginBonusComesOnceADay) {
  client.Call(RequestHomeLogin{});
  const auto presents = [&] { return client.Call(RequestPresentList{})->PresentList->size(); };
  const size_t before = presents();
  for (int i = 0; i < 6; ++i) {
    game.now += i % 2 ? 24 * 3600 : -24 * 3600;
    client.Call(RequestPlayerGetToken{client.uniqueId});
    client.Call(RequestHomeLogin{});
  }
  EXPECT_LE(presents(), before * 2) << "there were two days";
}

TEST_F(HostileCalls, StrangersDoNotEndTheSessionsOfPlayers) {
  for (int i = 0; i < 1100; ++i) {
    if (i % 500 == 0) client.Call(RequestHomeLogin{});
    TestClient(game, false).OpenSession();
  }
  EXPECT_TRUE(client.Call(RequestHomeLogin{})) << client.result;
}

TEST_F(HostileCalls, FriendRequestsHaveALimit) {
  int sent = 0;
  for (int id = 100'001; id <= 100'038; ++id) {
    const auto answer = client.Call(RequestFriendRequest{std::to_string(id)});
    sent += answer && !answer->ExecResult;
  }
  EXPECT_EQ(sent, 20) << "as many friends as one can have";
}

TEST_F(HostileCalls, SongsWithoutCostEarnNothing) {
  client.Call(RequestHomeLogin{});
  const std::string before = Possessions(client);
  const Master& master = game.game->master;
  const auto charts = master.All<&MasterLivePlay::UseStamina>(0);
  EXPECT_GT(charts.size(), 1u);
  for (const MasterLivePlay* chart : charts)
    client.Play(chart->LivePlayId, master.One<&MasterLivePlayTarget::LivePlayId>(chart->LivePlayId)->ComboConditionS,
                0);
  EXPECT_EQ(Possessions(client), before);
}

// Others see these names in their lists.
TEST_F(HostileCalls, NamesCanBeSeen) {
  for (const char* name : {"", " ", "\u3000", "\u00a0\u3164", "\u200b", "a\u202eb", "a\u00adb", "a\nb", "a\x7f"}) {
    EXPECT_FALSE(client.Call(RequestPlayerUpdateName{name})) << name;
    EXPECT_EQ(client.Call(RequestTutorialStepName{name})->Status, 0) << name;
  }
  EXPECT_FALSE(client.Call(RequestPlayerUpdateIntro{"a\u202eb"}));
  EXPECT_TRUE(client.Call(RequestPlayerUpdateName{"漣 <b>{0}"}));
}

// Whoever could let a draw fail because of its card would draw until he likes it.
TEST_F(HostileCalls, NobodyDrawsAgainWithTheSameStones) {
  const int next = int(client.Call(RequestHomeLogin{})->PlayerCardList->size()) + 1;
  const GachaConfig config{.AutoStrengthenBaseCardNo = next, .AutoStrengthenFlagList = {0, 1, 1, 1, 1}};
  EXPECT_TRUE(client.Call(RequestGachaLotByCoin{.GachaId = 1, .Count = 10, .UseCost = 500, .GachaConfig = config}))
      << client.result;
}

TEST_F(HostileCalls, TwoDevicesCannotSpendTheSameStones) {
  client.Call(RequestHomeLogin{});
  std::atomic<int> draws = 0;
  std::vector<std::thread> devices;
  for (int i = 0; i < 8; ++i)
    devices.emplace_back([&] {
      TestClient device(game, false);
      device.id = client.id;
      device.token = client.token;
      device.session = client.session;
      draws += device.Call(RequestGachaLotByCoin{.GachaId = 1, .Count = 10, .UseCost = 500}).has_value();
    });
  for (std::thread& device : devices) device.join();
  EXPECT_EQ(draws, 1);
  const auto login = client.Call(RequestHomeLogin{});
  EXPECT_EQ(login->PlayerCoinInfo->TotalCoin, 0);
  EXPECT_EQ(login->PlayerCardList->size(), 15u);
}
}  // namespace
}  // namespace server
