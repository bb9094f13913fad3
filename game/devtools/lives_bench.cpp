// One live after the other, as a player plays them, from the list of songs to the result. After 500 of them the memory
// should not have grown by 1 %. Fewer show the same, because what is left behind adds up.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "game/data/session/saved_player.h"
#include "testing/played_game.h"

namespace Live {
namespace {
double Megabytes() {
  const auto memory = mallinfo2();
  return double(memory.uordblks + memory.hblkhd) / 1e6;
}

struct Player : PlayedGame {
  Player() {
    SetUpTestSuite();
    SetUp();
  }
  ~Player() override {  // also after a failure, which would otherwise reach the next benchmark
    TearDown();
    TearDownTestSuite();
  }
  void TestBody() override {}
  bool Plays() {
    harbor->game->Enter([](server::Game& game) {  // nobody can wait for so much stamina
      server::Player& player = game.Get(SavedPlayer::PlayerId());
      player.AddStamina(100);
      player.Save();
    });
    const std::string failure = Go({{"HomeScene", "Live"},
                                    {"MusicSelectScene", "PlayButton"},
                                    {"GuestSelectScene", "Next"},
                                    {"UnitSelectScene", "Go"},
                                    {"LiveReadyScene", "Start"},
                                    {"MusicSelectScene", "back"},
                                    {"HomeScene"}});
    if (!failure.empty()) LogError("{0}", failure);
    return failure.empty();
  }
};

void ManyLives(benchmark::State& state) {
  Player player;
  GameManager::Instance()->ChangeScene("TitleScene");
  if (!Player::Comes("TitleScene")) return state.SkipWithError("no title");
  if (const std::string failure = Player::Go({{"HomeScene"}}); !failure.empty())
    return state.SkipWithError(failure.c_str());
  for (int i = 0; i < 5; ++i)  // fills the caches
    if (!player.Plays()) return state.SkipWithError("the player does not get on");
  const double before = Megabytes();
  for (auto _ : state)
    if (!player.Plays()) return state.SkipWithError("the player does not get on");
  state.counters["MB"] = Megabytes();
  state.counters["KB grown by a live"] = (Megabytes() - before) * 1000 / double(state.iterations());
  state.counters["% grown"] = (Megabytes() / before - 1) * 100;
}
BENCHMARK(ManyLives)->Unit(benchmark::kSecond)->Iterations(30);
BENCHMARK(ManyLives)->Unit(benchmark::kSecond)->Iterations(500);
}  // namespace
}  // namespace Live
