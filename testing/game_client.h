// A game server of a test, whose clock stands still until the test moves it, and devices that speak to it like the
// game:
//
//   TestGame game;
//   TestClient client(game);                             // with a new account
//   const auto answer = client.Call(RequestHomeLogin{});  // refused: client.result tells why
//   game.now += 24 * 3600;
#pragma once

#include <gtest/gtest.h>

#include "engine/cipher.h"
#include "game/api/records/gateway.h"
#include "game/api/records/home.h"
#include "game/api/records/live_play.h"
#include "game/api/records/player.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "testing/folder.h"
#include "testing/http_client.h"
#include "tools/server/game/endpoints.h"
#include "tools/server/game/others.h"

namespace server {
struct TestGame {
  explicit TestGame(std::string key = "0123456789abcdef", std::function<double()> songClock = nullptr)
      : payloadKey(std::move(key)) {
    Files::Copy(Files::BuiltIn("") + "../served/" + ResourceManagerLogic::masterDataFileName, master);
    game = AddGame(server, {.accounts = folder.path + "accounts",
                            .master = master,
                            .payloadKey = payloadKey,
                            .isPlainAllowed = true,
                            .news = R"({"news": [{"id": 2, "when": "festival", "jump": 1, "ticker": {"tw": "啵！"}},
                                                  {"id": 7, "when": "festival-result"}]})",
                            .banners = "http://banners/",
                            .now = [this] { return now.load(); },
                            .songClock = std::move(songClock),
                            .seed = 1});
    server.Start();
    // The first request makes objects in the HTTP library that live until the end of the program. Made here, they
    // outlive this server, also a static one.
    ClientOf(server).Get("/");
  }
  // Another player, whom a test may look at and change between calls.
  Player& Of(int id) { return game->Get(id); }
  void Change(int id, const std::function<void(Player&)>& change) {
    game->Enter([&](Game& own) {  // the keeper of the house waits
      change(own.Get(id));
      own.Get(id).Save();
    });
  }

  const std::string payloadKey;
  std::atomic<int64_t> now = 1'796'097'600;  // the first of December 2026, noon
  const NewFolder folder;
  const std::string master = folder.path + "master";
  Server server;
  std::shared_ptr<Game> game;
};

constexpr int kEasy = 20110001, kEasyNotes = 100;  // the first song

class TestClient {
 public:
  explicit TestClient(TestGame& game, bool registers = true)
      : http_(ClientOf(game.server)), payloadKey_(game.payloadKey) {
    http_.set_read_timeout(60);  // a busy machine needs seconds to register a player
    http_.set_keep_alive(true);
    http_.set_tcp_nodelay(true);
    uuid = Cipher::ToBase64(Cipher::Random(27));
    if (registers) Register();
  }

  void OpenSession() {
    const auto token = Call(RequestPlayerNativeToken{});
    const auto answer =
        http_.Post("/accounts/native/session", ToJson(RequestGatewayNativeSessionCreate{uuid, 2, token->NativeToken}),
                   "text/plain");
    ASSERT_EQ(answer->status, 200);
    ASSERT_TRUE(FromJson(answer->body, session));
  }
  void Register() {
    OpenSession();
    const auto account = Call(RequestPlayerRegister{.Region = 1, .NativeSessionId = session.nativeSessionId});
    ASSERT_TRUE(account) << result;
    id = account->PlayerId;
    uniqueId = account->PlayerUniqueId;
  }
  // What the game does when it starts again.
  void Resume() {
    OpenSession();
    Call(RequestPlayerNativeSession{session.nativeSessionId});
  }

  // None when it was refused. `first`: the id of the call that this one repeats.
  template <class Request, class Answer = typename EndPoint<Request>::Answer>
  std::optional<Answer> Call(const Request& request, std::string first = "") {
    std::optional<Answer> answer;
    const std::string body = Send(std::string(EndPoint<Request>::path), ToJson(request), first);
    if (!result) EXPECT_TRUE(FromJson(body, answer.emplace())) << body;
    return answer;
  }
  std::string Send(const std::string& path, const std::string& json, std::string first = "") {
    const EndpointCall* known = Endpoints::Find(path);
    const std::string key = known && known->forVisit ? payloadKey_ : session.sharedSecurityKey;
    lastId = Cipher::ToHex(Cipher::Random(16));
    httplib::Headers headers{{"HTTP_REQUEST_PLAYER_TOKEN", token},
                             {"HTTP_REQUEST_PLAYER_ID", std::to_string(id)},
                             {"HTTP_REQUEST_ID", lastId}};
    if (!first.empty()) headers.emplace("HTTP_FIRST_REQUEST_ID", first);
    const auto answer = http_.Post("/api/" + path, headers, Cipher::Encrypt(json, key), "text/plain");
    result = !answer ? -1 : answer->status != 200 ? -answer->status : std::stoi(answer->get_header_value("result"));
    if (result) return {};
    stamina = std::atoi(answer->get_header_value("current-stamina").c_str());
    if (const std::string next = answer->get_header_value("player-token"); !next.empty()) token = next;
    return Cipher::Decrypt(answer->body, key);
  }

  // With the first unit.
  bool Start(int livePlayId, const std::string& guestKey = "") {
    RequestLivePlayStart start{.LivePlayId = livePlayId, .UnitNo = 1, .GuestKey = guestKey, .CostRateType = 1};
    for (int no = 1; no <= 5; ++no) start.MainPlayerCardList.push_back({.CardNo = no});
    return Call(start).has_value();
  }
  // The best that one can do, without a guest. Points: what the song is worth.
  std::optional<ResponseLivePlayFinish> Play(int livePlayId, int notes, int score) {
    if (!Start(livePlayId)) return {};
    return Call(RequestLivePlayFinish{
        .LivePlayId = livePlayId, .Score = score, .StageClear = 1, .Fever = 1, .Combo = notes, .NotesPerfect = notes});
  }

  int id = -1, result = 0, stamina = 0;
  std::string token, uniqueId, lastId;
  ResponseGatewayNativeSessionCreate session;
  std::string uuid;  // of the device

 private:
  httplib::Client http_;
  std::string payloadKey_;
};
}  // namespace server
