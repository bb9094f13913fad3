// The game's own client against the game's own server: what a player does from the first start to the result of a live,
// and everything that can go wrong on the way.
#include "game/api/api_crypt.h"
#include "game/api/api_manager.h"
#include "game/api/records/friend.h"
#include "game/api/records/shop/gacha.h"
#include "game/api/records/title.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/player_data.h"
#include "game/ui/popup/modal_manager.h"
#include "testing/api_calls.h"

namespace Live {
namespace Api {
ENDPOINT("test", RequestTest, ResponseTest)
struct RequestTest : EmptyRequest {};
struct ResponseTest : EmptyResponse {};
}  // namespace Api
namespace {
constexpr int64_t kDay = 24 * 3600;

TEST_F(ApiWay, LeadsFromTheFirstStartToTheResult) {
  game->now += 9 * kDay + 3600;  // a festival opens on the tenth, and the news tell of it
  MemberNoteBrowsedData& notes = LocalDataManager::Instance()->localData.memberNoteBrowsedData;
  notes.AddStackData(1);
  for (const Step& step : Steps()) ASSERT_TRUE(Does(step.call())) << step.path;
  EXPECT_TRUE(player.read.empty()) << player.read.front();
  EXPECT_EQ(refusals, 0);
  PlayerData& has = Player();
  EXPECT_EQ(has.PlayerInfo.PlayerId, session->PlayerId());
  EXPECT_GE(has.CardList.size(), 5u);
  EXPECT_EQ(has.PlayerInfo.Stamina, 34 + 41);  // paid for the live, and full again at the next rank
  EXPECT_EQ(has.BeforePlayerLevel, 1);
  EXPECT_TRUE(Until([&] {
    return !Session<HomeNews>().TickerNewsList.empty() && Session<HomeNews>().HomeBannerList.empty();
  })) << "the news, without the banner whose picture is nowhere";
  EXPECT_TRUE(Until([&] { return !notes.ExistsStackData(); })) << "the server knows what was read";
  EXPECT_EQ(notes.savedMemberNoteId, std::vector{1});

  EXPECT_TRUE(Does(Steps().back().call()));
  EXPECT_EQ(refusals, 1) << "it is over";
  EXPECT_TRUE(player.HasRead("無法記錄演出")) << player.read.back();
  EXPECT_FALSE(player.HasRead("Empty"));
  EXPECT_NEAR(double(session->CurrentTimeNum() - game->now), 0, 60);
}

TEST(ApiCrypt, HidesTextsAsBase64) {
  const std::string key = "0123456789abcdef", hidden = ApiCrypt::EncryptAutoIVText("星", key);
  EXPECT_EQ(hidden.size(), 44u);  // 32 bytes
  EXPECT_EQ(ApiCrypt::DecryptAutoIVText(hidden, key), "星");
  EXPECT_FALSE(ApiCrypt::DecryptAutoIVText("no Base64!", key));
  const std::string always = ApiCrypt::EncryptStr("星", key);
  EXPECT_EQ(always, ApiCrypt::EncryptStr("星", key));
  EXPECT_EQ(ApiCrypt::DecryptStr(always, key), "星");
  EXPECT_FALSE(ApiCrypt::DecryptStr("no Base64!", key));
}

TEST_F(ApiWay, SpeaksMessagePackToo) {
  NetworkSetting::Format = NetworkSetting::NetworkFormat::MESSAGE_PACK;
  for (const Step& step : Steps()) EXPECT_TRUE(Does(step.call())) << step.path;
  NetworkSetting::Format = NetworkSetting::NetworkFormat::JSON;
  EXPECT_GE(Player().CardList.size(), 5u);
}

TEST_F(ApiWay, SpeaksWithoutEncryptionWhereTheServerAllowsIt) {
  NetworkSetting::NetworkCrypt = false;
  for (const Step& step : Steps()) EXPECT_TRUE(Does(step.call())) << step.path;
  NetworkSetting::NetworkCrypt = true;
  EXPECT_GE(Player().CardList.size(), 5u);
}

TEST_F(ApiWay, GoesOnWhenADayHasPassed) {
  for (const Step& step : Steps()) ASSERT_TRUE(Does(step.call())) << step.path;
  const std::string token = session->PlayerToken();
  game->now += std::max<int64_t>(server::Accounts::kTokenLife, kDay);
  EXPECT_TRUE(Does(api->GuestSummaryList(kEasy, nullptr)));
  EXPECT_NE(session->PlayerToken(), token);
  EXPECT_TRUE(player.read.empty());
  EXPECT_FALSE(Does(api->HomeAccess(nullptr)));
  EXPECT_TRUE(player.HasRead("新的一天"));

  session->SharedSecurityKey[3] ^= 1;
  EXPECT_FALSE(Does(api->HomeAccess(nullptr)));
  EXPECT_TRUE(player.HasRead("1180007"));
}

TEST_F(ApiWay, WaitsUntilTheMaintenanceIsOver) {
  LogIn();
  game->game->maintainedUntil = game->now + 3600;
  EXPECT_FALSE(Does(api->HomeAccess(nullptr)));
  EXPECT_TRUE(player.HasRead(Format("until {0}", game->now + 3600))) << player.Last();
  game->now += 3600;
  EXPECT_TRUE(Does(api->HomeAccess(nullptr)));
}

struct Screen : Component {
  FIELDS_OF(Screen, Component)
};
TEST_F(ApiWay, CallbacksEndWithTheirScreen) {
  LogIn();
  const Ref<Screen> screen = GameObject::Make("Screen")->Add<Screen>();
  const int before = answers;
  screen->StartTask(api->HomeAccess([this](auto&) { ++answers; }, [this](auto&) { ++refusals; }));
  screen->Object()->Destroy();
  EXPECT_TRUE(Does(api->GuestSummaryList(kEasy)));  // waits for the first call
  EXPECT_EQ(answers, before);
  EXPECT_EQ(refusals, 0);
}

TEST_F(ApiWay, NobodyHasToWaitForWhatOnlyInformsHim) {
  LogIn();
  const auto wait = [&](const char* path, Task call) {  // until he is told that it takes long
    game->server.SetFaults({.path = path, .times = 1, .seconds = 2.5f});
    const TaskHandle running = api->StartTask(std::move(call));
    EXPECT_FALSE(ApiManager::Instance()->StopWaiting()) << "he has just begun to wait";
    EXPECT_TRUE(Until([&] { return player.isWaiting; }));
    return running;
  };
  const auto told = [this](const std::string&) { ++refusals; };
  const TaskHandle friends = wait("/api/friend/summarylist", api->FriendSummaryList(nullptr, told));
  EXPECT_TRUE(ApiManager::Instance()->StopWaiting());
  EXPECT_TRUE(Until([&] { return friends.IsOver(); }));
  EXPECT_EQ(refusals, 1);
  EXPECT_TRUE(player.read.empty() && !player.titles);

  const TaskHandle title = wait("/api/title/update", api->PlayerTitleUpdate(1, nullptr, told));
  EXPECT_FALSE(ApiManager::Instance()->StopWaiting()) << "the server may have done it";
  EXPECT_TRUE(Until([&] { return title.IsOver(); }));

  game->server.SetFaults({.path = "/api/home/access", .times = 1, .seconds = 1.5f});
  const TaskHandle badges = api->StartTask(api->HomeAccess(nullptr, told));
  EXPECT_FALSE(Until([&] { return player.isWaiting || badges.IsOver(); }) && player.isWaiting) << "home is free";

  player.givesUp = true;
  game->server.SetFaults({.path = "/api/friend/summarylist", .cutAfter = 0});
  refusals = 0;
  EXPECT_TRUE(Does(api->FriendSummaryList(nullptr, told)));
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(player.read.size(), 1u);
}

TEST_F(ApiWay, ADrawEndsWithItsCardsOrWithNone) {
  const std::vector<Step> steps = Steps();
  for (size_t i = 0; i < 4; ++i) ASSERT_TRUE(Does(steps[i].call()));
  const auto drawn = [&](GachaCostType cost, int price) {
    size_t cards = 99;
    const SimpleRequestGachaLot draw{.gachaId = 1, .lotCostType = cost, .count = 1, .useCost = price};
    EXPECT_TRUE(Does(api->GachaLot(draw, [&](auto& result) { cards = result.LotResultList.size(); })));
    return cards;
  };
  EXPECT_EQ(drawn(GachaCostType::Coin, 50), 1u);
  EXPECT_EQ(Player().PlayerCoinInfo.TotalCoin, 450);
  EXPECT_EQ(drawn(GachaCostType::NONE, 50), 0u);
  EXPECT_TRUE(player.read.empty());
  EXPECT_EQ(drawn(GachaCostType::Coin, 1), 0u);
  EXPECT_EQ(player.read.size(), 1u);
}

// Each call fails once in each way, and ends in one way: with the answer, a failure that its caller hears, or the
// title. Then the player goes on, or begins again, and nothing was done twice.
TEST_F(ApiWay, BearsEveryFailureOnce) {
  using server::Faults;
  std::vector<std::pair<std::string, Faults>> faults{
      {"refused", {.status = 503}},
      {"silent", {.seconds = 1}},
      {"cut off", {.cutAfter = 5}},
      {"garbage", {.damages = true}},
      {"nothing", {.cutAfter = 0}},
      {"another key", {.answer = {{.body = ApiCrypt::EncryptAutoIV(R"({"Result": 0})", "fedcba9876543210")}}}},
  };
  for (const char* result :
       {"1150001", "2999999", "3180002", "4180002", "5150001", "6700000", "7700000", "8000000", "9123456", "none"})
    faults.push_back({result, {.answer = {{.headers = {{"result", result}}}}}});

  for (const auto& [name, fault] : faults) {
    SCOPED_TRACE(name);
    Forget();
    const std::vector<Step> steps = Steps();
    for (const Step& step : steps) {
      SCOPED_TRACE(step.path);
      Faults once = fault;
      once.path = step.path;
      once.times = 1;
      game->server.SetFaults(once);
      const size_t dialogs = player.read.size();
      const int answered = answers, ends = answers + refusals + player.titles;
      Does(step.call(), fault.seconds > 0 ? 40 : 10);
      EXPECT_EQ(answers + refusals + player.titles, ends + 1);
      if (!fault.damages) EXPECT_GT(player.read.size(), dialogs);  // one changed byte may leave the JSON whole
      game->server.SetFaults({.times = 0});
      if (answers > answered) continue;
      if (&step - steps.data() < 3)  // the account server's token is good for one session
        for (const Step* again = steps.data(); again != &step; ++again) ASSERT_TRUE(Does(again->call()));
      ASSERT_TRUE(Does(step.call()));
    }
    ASSERT_TRUE(Does(api->HomeLogin()));
    EXPECT_EQ(game->Of(session->PlayerId()).info.Level, 2);
    EXPECT_EQ(Player().PlayerInfo.Level, 2);
  }
}

// What opens an account or reads its messages is in no line of the log, whatever fails.
TEST_F(ApiWay, TheLogHasNoSecrets) {
  static std::string log;
  log.clear();
  const auto sink = std::exchange(logSink, [](LogLevel, std::string_view text) { log.append(text) += '\n'; });
  const bool wasLogging = std::exchange(logging, true);
  std::set<std::string> secrets{game->payloadKey};
  for (const server::Faults& fault : {server::Faults{.times = 0}, server::Faults{.times = 1, .status = 500},
                                      server::Faults{.times = 1, .damages = true}}) {
    Forget();
    for (const Step& step : Steps()) {
      server::Faults once = fault;
      once.path = step.path;
      game->server.SetFaults(once);
      if (!Does(step.call(), 10)) Does(step.call(), 10);
      secrets.insert({session->NativeToken, session->NativeSessionId, session->SharedSecurityKey, session->Uuid(),
                      session->PlayerToken(), session->PlayerUniqueId()});
    }
  }
  LogInfo("the end");
  logging = wasLogging;
  logSink = sink;
  EXPECT_NE(log.find("the end"), log.npos);
  for (const std::string& secret : secrets)
    if (secret.size() > 4) EXPECT_EQ(log.find(secret), log.npos) << log;
}

// An endpoint that answers as the test wants.
struct ApiResults : ApiCalls {
  std::vector<std::string> results;  // one after the other, the last one for good
  std::string body = R"({"Result": 0})";
  server::Headers more;
  std::vector<server::Request> requests;
  int answers = 0;
  std::string error;

  void SetUp() override {
    ApiCalls::SetUp();
    game->server.Add("/api/test", [this](const server::Request& request) {
      requests.push_back(request);
      server::Answer answer{.body = ApiCrypt::EncryptAutoIV(body, game->payloadKey), .headers = more};
      answer.headers.emplace_back("Result", results[std::min(requests.size(), results.size()) - 1]);
      return answer;
    });
  }
  void TearDown() override {
    game->server.Add("/api/test", [](auto&) { return server::Answer{.status = 404}; });
    ApiCalls::TearDown();
  }
  // Until nothing waits any more.
  void Send(std::vector<std::string> theseResults, bool hasError = true) {
    results = std::move(theseResults);
    ApiCall call{RequestTest{}, [this](auto&) { ++answers; }};
    if (hasError) call.errorCallback = [this](const std::string& id, bool) { error = id; };
    ApiManager::Instance()->Send(std::move(call));
    EXPECT_TRUE(Until([this] { return answers || player.titles || !error.empty(); }, 10)) << "it hangs";
  }
  std::string Header(size_t request, const char* name) { return requests.at(request).Header(name); }
};

TEST_F(ApiResults, EachLeadsToOneEnd) {
  struct Case {
    std::vector<std::string> results;
    bool hasError;
    std::string read, error;  // empty: none
    int answers, titles;
  };
  const Case cases[] = {
      {{"0"}, true, "", "", 1, 0},
      {{"3110016"}, true, "", "WRD3110016E", 0, 0},
      {{"4110016"}, true, "", "WRD4110016E", 0, 0},
      {{"3110016"}, false, "3110016", "", 0, 1},
      {{"1180007"}, true, "1180007", "", 0, 1},
      {{"1181001"}, true, "儲存空間", "", 0, 1},
      {{"2999999", "2999999", "0"}, true, "2999999", "", 1, 0},
      {{"5150001"}, true, "現在無法", "WRD5150001E", 0, 0},
      {{"8000000"}, true, "更新", "", 0, 1},
      {{"9123456"}, true, "9123456", "", 0, 1},
      {{"-1"}, true, "-1", "", 0, 1},
      {{"whatever"}, true, "whatever", "", 0, 1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.results[0]);
    player.Forget();
    answers = 0;
    error.clear();
    requests.clear();
    Send(c.results, c.hasError);
    EXPECT_EQ(answers, c.answers);
    EXPECT_EQ(player.titles, c.titles);
    EXPECT_EQ(error, c.error);
    EXPECT_EQ(player.read.empty(), c.read.empty());
    EXPECT_TRUE(c.read.empty() || player.HasRead(c.read));
  }
}

TEST_F(ApiResults, AnAnswerCanAlsoRefuse) {
  body = R"({"Result": 3110016})";
  Send({"0"});
  EXPECT_EQ(error, "WRD3110016E");
  EXPECT_EQ(answers, 0);
  EXPECT_TRUE(player.read.empty());
  error.clear();
  Send({"0"}, false);
  EXPECT_EQ(player.titles, 1);
}

TEST_F(ApiResults, ARepeatedCallNamesItsFirstId) {
  Send({"2999999", "2999999", "0"});
  ASSERT_EQ(requests.size(), 3u);
  const std::string first = Header(0, "http_request_id");
  EXPECT_EQ(first.size(), 32u);
  EXPECT_EQ(Header(0, "http_first_request_id"), "");
  for (const size_t i : {1, 2}) {
    EXPECT_EQ(Header(i, "http_first_request_id"), first);
    EXPECT_NE(Header(i, "http_request_id"), first);
  }
  EXPECT_NE(requests[0].body.substr(0, 16), requests[1].body.substr(0, 16));
}

TEST_F(ApiResults, FourTimeOutsAreOfferedAgain) {
  game->server.SetFaults({.path = "/api/test", .cutAfter = 0});
  Send({"0"});
  EXPECT_EQ(player.read.size(), 5u);
  EXPECT_EQ(player.titles, 1);
}

TEST_F(ApiResults, AnErrorStatusHasANameForThePlayerAndAnAddressInTheLog) {
  static std::string log;
  log.clear();
  const auto sink = std::exchange(logSink, [](LogLevel, std::string_view text) { log.append(text) += '\n'; });
  game->server.SetFaults({.path = "/api/test", .times = 1, .status = 404});
  Send({"0"});
  logSink = sink;
  EXPECT_TRUE(player.HasRead("HTTP 404")) << player.Last();
  EXPECT_NE(log.find("/api/test answers with HTTP 404"), log.npos) << log;
}

TEST_F(ApiResults, TheTitleEndsWhatWaits) {
  game->server.SetFaults({.path = "/api/test", .seconds = .3f});
  results = {"0"};
  for (int i = 0; i < 2; ++i) ApiManager::Instance()->Send({RequestTest{}, [this](auto&) { ++answers; }});
  int frames = 0;
  Until([&] { return ++frames > 5; });
  EXPECT_TRUE(VX::VX_UI_ModalManager::Instance()->IsAnyOn());
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  EXPECT_TRUE(Until([&, end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500)] {
    return std::chrono::steady_clock::now() > end;
  }));
  EXPECT_EQ(answers, 0);
  EXPECT_FALSE(VX::VX_UI_ModalManager::Instance()->IsAnyOn());
}

// The settings stay until another player begins here.
TEST_F(ApiResults, AfterAnUnknownAccountTheNextStartRegistersAnew) {
  for (const char* result : {"1170004", "1190106", "1190114"}) {
    SCOPED_TRACE(result);
    player.Forget();
    session->SetPlayerId(7);
    session->SetUuid("device");
    session->SetPlayerUniqueId("secret");
    Send({result});
    EXPECT_EQ(session->PlayerUniqueId(), "");
    EXPECT_EQ(session->PlayerId(), 7);
    EXPECT_EQ(session->Uuid(), "device");
    EXPECT_EQ(player.titles, 1);
  }
}

TEST_F(ApiResults, MaintenanceIsTold) {
  body = R"({"Result": 6700000, "Messages": {"ja": "ja", "tw": "we tidy up"}, "EndTime": 900})";
  Send({"6700000"});
  EXPECT_TRUE(player.HasRead("we tidy up until 900"));
  body = "?";
  player.Forget();
  Send({"7700000"});
  EXPECT_EQ(player.titles, 1);
}

TEST_F(ApiResults, HeadersUpdateTheSession) {
  const auto manager = ApiManager::Instance();
  const auto isRead = [&](server::Headers headers) {
    more = std::move(headers);
    player.Forget();
    answers = 0;
    Send({"0"});
    return player.titles == 0;
  };
  EXPECT_TRUE(
      isRead({{"masterdata-key", "m1"},
              {"current-stamina", "12"},
              {"current-server-time", "4102444800"},
              {"android-min-version", "0.9.0"},
              {"resourcedata-hash", R"({"hash": [{"file": "sd", "hash": "1"}, {"file": "md", "hash": "2"}]})"}}));
  EXPECT_EQ(session->MasterDataKey, "m1");
  EXPECT_EQ(Player().PlayerInfo.Stamina, 12);
  EXPECT_EQ(session->ResourceDataHashList.size(), 2u);
  EXPECT_GE(session->CurrentTimeNum(), 4102444800);
  EXPECT_TRUE(isRead({{"current-stamina", "many"},
                      {"current-server-time", "late"},
                      {"resourcedata-hash", "{"},
                      {"player-token", ""},
                      {"android-min-version", "1.0.1"}}));
  EXPECT_EQ(Player().PlayerInfo.Stamina, 12);
  EXPECT_FALSE(isRead({{"android-min-version", "1.1.0"}}));
  EXPECT_TRUE(player.HasRead("更新"));

  LocalDataManager::Instance()->localData.playerSaveData.currentMasterDataKey = "m1";
  manager->isAssetsChangeCheck = true;
  EXPECT_TRUE(isRead({{"masterdata-key", "m1"}}));
  EXPECT_FALSE(isRead({{"masterdata-key", "m2"}}));
}
}  // namespace
}  // namespace Live
