// What an answer takes, from the cipher to the cipher. Goals: 2 ms in 99 of 100 calls, and 20 ms for the login of a
// player with 2,000 cards.
#include <benchmark/benchmark.h>

#include <chrono>
#include <mutex>
#include <numeric>
#include <thread>

#include "game/api/records/card.h"
#include "game/api/records/friend.h"
#include "game/api/records/guest.h"
#include "game/api/records/marathon_event.h"
#include "game/api/records/mission.h"
#include "game/api/records/shop/gacha.h"
#include "testing/game_client.h"
#include "testing/processor_time.h"

namespace server {
namespace {
// What the server's thread works for each call, whatever else runs on this machine.
struct TimedGame : TestGame {
  TimedGame() {
    server.Add("/api/", [this](const Request& request) {
      const double begin = engine::ThreadTime();
      Answer answer = game->Call(request);
      times.push_back(engine::ThreadTime() - begin);
      return answer;
    });
  }
  void Tell(benchmark::State& state) {
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["99%_ms"] = times[times.size() * 99 / 100];
    state.counters["most_ms"] = times.back();
  }
  std::vector<double> times;
};

void GameCalls(benchmark::State& state) {
  TimedGame game;
  TestClient client(game);
  client.Call(RequestHomeLogin{});
  game.Change(client.id, [&](Player& player) {
    player.info.CardBoxSize = 100'000;
    if (state.range(0)) player.Give({ItemType::Card, 10301, int(state.range(0))});
  });
  game.times.clear();
  for (auto _ : state) {
    game.Change(client.id, [](Player& player) {
      player.info.Stamina = 1000;
      player.info.PaidMoneyFree = 1000;
    });
    client.Call(RequestHomeAccess{});
    client.Call(RequestLivePlayMusicList{});
    client.Call(RequestGuestSummaryList{kEasy});
    client.Call(RequestMissionUpdateList{});
    client.Play(kEasy, kEasyNotes, 8000);
    client.Call(RequestGachaLotByCoin{.GachaId = 1, .Count = 10, .UseCost = 500});
  }
  game.Tell(state);
}
BENCHMARK(GameCalls)->Arg(0)->Arg(2000)->Unit(benchmark::kMillisecond)->Iterations(300);

void GameLogin(benchmark::State& state) {
  TimedGame game;
  TestClient client(game);
  client.Call(RequestHomeLogin{});
  game.Change(client.id, [](Player& player) {
    player.info.CardBoxSize = 100'000;
    player.Give({ItemType::Card, 10301, 2000});
  });
  for (auto _ : state) benchmark::DoNotOptimize(client.Send("home/login", "{}"));
  game.Tell(state);
}
BENCHMARK(GameLogin)->Unit(benchmark::kMillisecond);

// A festival among so many players. A tenth of them has played only once.
struct CrowdedGame : TimedGame {
  explicit CrowdedGame(int players) : players(players) {
    now += 9 * 24 * 3600 + 3600;  // it opens on the tenth
    for (TestClient* one : {&client, &first}) {
      one->Call(RequestPlayerGetToken{one->uniqueId});
      one->Call(RequestHomeLogin{});
      event = one->Call(RequestLivePlayMusicList{})->PlayerMarathonEventInfoList->front().EventId;
      one->Play(kEasy, kEasyNotes, 8000);
    }
    AccountFile& file = game->file;
    file.AllOrNothing([&] {
      for (const std::string table : {"PlayerInfo", "PlayerState", "PlayerUnit", "PlayerCard", "PlayerLivePlay",
                                      "CollectedCard", "Festival", "device", "token"}) {
        std::string names, values;
        for (const Database::Row& column : file.Run("select name from pragma_table_info(?)", {table})) {
          const std::string& name = column[0];
          const bool isId = name == "owner" || name == "player" || name == "PlayerId" || name == "Player";
          names += (names.empty() ? "" : ", ") + name;
          values += values.empty() ? "" : ", ";
          values += isId                 ? "200000 + n"
                    : name == "hash"     ? "hash || n"
                    : name == "checksum" ? "''"
                    : name == "Point"    ? "case when n % 10 then (random() & 1023) * 100 + 100 else 100 end"
                    : name == "MaxScore" ? "random() & 65535"
                    : name == "Level" && table == "PlayerInfo" ? "1 + n % 5"
                                                               : name;
        }
        const bool isAccount = table == "device" || table == "token";
        file.Run(Format("with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < cast(?2 "
                        "as integer)) "
                        "insert into {0} ({1}) select {2} from numbers cross join {0} where {3} = ?1",
                        table, names, values, isAccount ? "player" : "owner"),
                 {std::to_string(first.id), std::to_string(players)});
      }
    });
    file.Run("update Festival set Point = 51200 where owner = ?", {std::to_string(client.id)});
    CountPoints(file);
    Database(folder.path + "accounts").SetVersion(1);  // the game reads its players anew
  }
  TestClient client{*this}, first{*this};
  const int players;
  int event = 0;
};
const struct {
  const char* name;
  std::function<void(CrowdedGame&, TestClient&)> call;
} crowdedCalls[] = {
    {"register", [](CrowdedGame& game, TestClient&) { TestClient{game}; }},
    {"login", [](CrowdedGame&, TestClient& client) { client.Call(RequestHomeLogin{}); }},
    {"song", [](CrowdedGame&, TestClient& client) { client.Play(kEasy, kEasyNotes, 8000); }},
    {"guests", [](CrowdedGame&, TestClient& client) { client.Call(RequestGuestSummaryList{kEasy}); }},
    {"friends", [](CrowdedGame&, TestClient& client) { client.Call(RequestFriendList{}); }},
    {"song_ranking",
     [](CrowdedGame&, TestClient& client) {
       client.Call(RequestLivePlayRanking{kEasy, 10});
     }},
    {"festival", [](CrowdedGame& game, TestClient& client) { client.Call(RequestMarathonEventHome{game.event}); }},
    {"places_first",
     [](CrowdedGame& game, TestClient& client) {
       client.Call(RequestMarathonEventRankingSummaryList{game.event, 1, 10});
     }},
    {"places_last",
     [](CrowdedGame& game, TestClient& client) {
       client.Call(RequestMarathonEventRankingSummaryList{game.event, 19'901, 19'910});
     }},
    {"places_around",
     [](CrowdedGame& game, TestClient& client) {
       client.Call(RequestMarathonEventRankingSummaryList{game.event, 0, 0});
     }},
    {"places_equal",  // in the middle of those who have played only once
     [](CrowdedGame& game, TestClient& client) {
       const int place = 20'000 + game.players * 19 / 20;
       client.Call(RequestMarathonEventRankingSummaryList{game.event, place, place + 9});
     }},
    {"festival_scores",
     [](CrowdedGame& game, TestClient& client) {
       client.Call(RequestMarathonScoreRanking{game.event, 1, 10});
     }},
};

CrowdedGame& GameOf(int64_t players) {
  static std::map<int64_t, std::unique_ptr<CrowdedGame>> games;
  std::unique_ptr<CrowdedGame>& game = games[players];
  if (!game) game = std::make_unique<CrowdedGame>(int(players));
  return *game;
}

// What a call costs when there are 1,000 accounts, and when there are 100,000. Goals: a ratio of 1.5, and 5 ms.
void ManyAccounts(benchmark::State& state) {
  static std::map<int64_t, double> few;
  const auto& [name, call] = crowdedCalls[state.range(0)];
  CrowdedGame* const game = &GameOf(state.range(1));
  game->Change(game->client.id, [](Player& player) { player.info.Stamina = 10'000; });
  std::vector<double> times;
  for (auto _ : state) {
    game->times.clear();
    call(*game, game->client);
    times.push_back(std::accumulate(game->times.begin(), game->times.end(), 0.));
  }
  if (game->client.result) state.SkipWithError("it is refused");
  game->times = std::move(times);
  game->Tell(state);
  const double median = state.counters["median_ms"];
  if (const auto known = few.find(state.range(0)); known != few.end()) state.counters["ratio"] = median / known->second;
  else few[state.range(0)] = median;
  state.SetLabel(name);
}
BENCHMARK(ManyAccounts)
    ->ArgsProduct({benchmark::CreateDenseRange(0, std::size(crowdedCalls) - 1, 1), {1000, 100'000}})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(30);

// Until a server that starts can answer.
void Start(benchmark::State& state) {
  CrowdedGame& game = GameOf(state.range(0));
  for (auto _ : state) Game({.accounts = game.folder.path + "accounts", .master = game.master});
}
BENCHMARK(Start)->Arg(1000)->Arg(100'000)->Unit(benchmark::kMillisecond)->Iterations(1);

// How long players wait who call now and then. Goal: 20 ms for 99 of 100 calls.
void SeveralPlayers(benchmark::State& state) {
  TestGame game;
  std::vector<std::unique_ptr<TestClient>> clients;
  for (int i = 0; i < state.range(0); ++i) {
    clients.push_back(std::make_unique<TestClient>(game));
    clients.back()->Call(RequestHomeLogin{});
  }
  std::vector<double> times;
  std::mutex mutex;
  for (auto _ : state) {
    std::vector<std::thread> players;
    for (auto& client : clients)
      players.emplace_back([&] {
        for (int i = 0; i < 20; ++i) {
          std::this_thread::sleep_for(std::chrono::milliseconds(150 + (i * 37 + client->id * 53) % 100));
          const auto begin = std::chrono::steady_clock::now();
          client->Call(RequestHomeAccess{});
          const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
          const std::lock_guard lock(mutex);
          times.push_back(time.count());
        }
      });
    for (std::thread& player : players) player.join();
  }
  std::ranges::sort(times);
  state.counters["median_ms"] = times[times.size() / 2];
  state.counters["99%_ms"] = times[times.size() * 99 / 100];
  state.counters["most_ms"] = times.back();
}
BENCHMARK(SeveralPlayers)->Arg(16)->Unit(benchmark::kMillisecond)->Iterations(1);
}  // namespace
}  // namespace server
