// Changes between two screens of the game whose pictures are at hand, drawn as in a window. The times are those of the
// processor, so that other programs do not count: the main thread's own, and those of all other threads together, which
// draw and load.
#include <benchmark/benchmark.h>

#include "engine/developer.h"
#include "game/ui/popup/modal_manager.h"
#include "testing/played_game.h"
#include "testing/processor_time.h"

namespace Live {
namespace {
struct Changes {
  double slowest = 0, others = 0;  // milliseconds of a frame
  double longest = 0;              // seconds that a change takes in the game
  int late = 0;                    // frames that took more than 33 ms on the clock

  void To(const std::string& scene) {
    const Ref<GameManager> manager = GameManager::Instance();
    const double asked = Now.time;
    manager->ChangeScene(scene);
    do Frame();
    while (manager->IsChanging() || VX::VX_UI_ModalManager::Instance()->IsActiveModal());
    longest = std::max(longest, Now.time - asked);
    for (int i = 0; i < 20; ++i) Frame();  // the first work of the screen
  }
  void Frame() {
    const double began = SteadyTime(), main = ThreadTime(), all = ProgramTime();
    World::Step(Now.real + Now.delta, true);
    Screen::Show();
    const double own = ThreadTime() - main;
    slowest = std::max(slowest, own);
    late += SteadyTime() - began > 0.033;
    others = std::max(others, ProgramTime() - all - own);
    if (IsWorkUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
};

struct Player : PlayedGame {
  void TestBody() override {}
};

void ScenesChange(benchmark::State& state) {
  Screen::Open();
  Player::SetUpTestSuite();
  Player player;
  player.SetUp();
  if (!Player::LogIn()) return state.SkipWithError("nobody can log in");
  Changes first, later;
  for (const char* scene : {"HomeScene", "SettingScene", "HomeScene"}) first.To(scene);
  for (auto _ : state)
    for (const char* scene : {"SettingScene", "HomeScene"}) later.To(scene);
  state.counters["first main ms"] = first.slowest;
  state.counters["main ms"] = later.slowest;
  state.counters["others ms"] = later.others;
  state.counters["late frames"] = later.late;
  state.counters["change s"] = later.longest;
  player.TearDown();
  Player::TearDownTestSuite();
}
BENCHMARK(ScenesChange)->Unit(benchmark::kMillisecond)->Iterations(5);
}  // namespace
}  // namespace Live
