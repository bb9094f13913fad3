// The page before a live, drawn as in a window, while it loads the live. The worst frame is the main thread's own time,
// so that other programs do not count.
#include <benchmark/benchmark.h>

#include "engine/developer.h"
#include "game/resources/loading/resource_manager.h"
#include "testing/played_game.h"
#include "testing/prepared_live.h"
#include "testing/processor_time.h"

namespace Live {
namespace {
struct Player : PlayedGame {
  void TestBody() override {}
  static void Open(const char* scene) {
    GameManager::Instance()->ChangeScene(scene);
    Comes(scene);
  }
};

void TheLastPageLoadsTheLive(benchmark::State& state) {
  Screen::Open();
  Player::SetUpTestSuite();
  Player player;
  player.SetUp();
  if (!Player::LogIn()) return state.SkipWithError("nobody can log in");
  PrepareLive("lemon_line_hard");
  if (!Player::DownloadLive()) return state.SkipWithError("the live cannot be played");
  const auto resources = VX::VX_ResourceManager::Instance();
  constexpr double frame = 0.033;
  double slowest = 0, seconds = 0;
  int late = 0;
  for (auto _ : state) {
    Player::Open("LiveReadyScene");
    const double from = Now.time;
    for (bool hasBegun = false; !hasBegun || resources->QueueExecutingCount();) {
      const double began = SteadyTime(), main = ThreadTime();
      World::Step(Now.real + Now.delta, true);
      Screen::Show();
      const double spent = SteadyTime() - began;
      hasBegun |= resources->QueueExecutingCount() > 0;
      if (hasBegun) slowest = std::max(slowest, ThreadTime() - main);
      if (hasBegun) late += spent > frame;
      if (spent < frame) std::this_thread::sleep_for(std::chrono::duration<double>(frame - spent));
    }
    seconds = std::max(seconds, Now.time - from);
    Player::Open("SettingScene");
    Answer<> isUnloaded;
    resources->ForceUnloadUnuseAll(isUnloaded);
    Player::Until([&] { return isUnloaded.IsOver(); });
  }
  state.counters["main ms"] = slowest;
  state.counters["late frames"] = late;
  state.counters["loaded s"] = seconds;
  player.TearDown();
  Player::TearDownTestSuite();
}
BENCHMARK(TheLastPageLoadsTheLive)->Unit(benchmark::kMillisecond)->Iterations(5);
}  // namespace
}  // namespace Live
