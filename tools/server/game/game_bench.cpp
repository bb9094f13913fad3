// What an answer takes, from the cipher to the cipher. Goals: 2 ms in 99 of 100 calls, and 20 ms for the login of a
// player with 2,000 cards.
#include <benchmark/benchmark.h>

#include <chrono>
#include <mutex>
#include <thread>

#include "game/api/records/card.h"
#include "game/api/records/guest.h"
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

// How long players wait who keep their connections and call now and then. Goal: 20 ms for 99 of 100 calls of 64.
void KeptConnections(benchmark::State& state) {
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
BENCHMARK(KeptConnections)->Arg(8)->Arg(64)->Unit(benchmark::kMillisecond)->Iterations(1);
}  // namespace
}  // namespace server
