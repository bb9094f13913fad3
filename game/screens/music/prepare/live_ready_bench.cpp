// The page before a live, drawn as in a window, while it loads the live. The worst frame is the main thread's own time,
// so that other programs do not count.
#include <benchmark/benchmark.h>
#include <time.h>

#include "game/data/master/master_data_database.h"
#include "game/data/session/data_manager.h"
#include "game/live/screens/assembly/download_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "testing/played_game.h"

namespace Live {
namespace {
struct Player : PlayedGame {
  void TestBody() override {}
  static bool PrepareLive() {  // with all of its files
    if (!LogIn()) return false;
    BasicInGamePrepareData& prepared = DataManager::Instance()->InGamePrepareData;
    prepared.SetMusicDataByMasterLivePlay(
        *MasterDataDatabase::FetchOne<&MasterLivePlay::MusicScoreResource>(std::string("lemon_line_hard")));
    prepared.SetUnitData(1);
    InGameLiveParameter live;
    live.LoadPrepareData(prepared);
    Answer<bool> isPlayable;
    const auto ignore = [](float) {};
    InGame::DownloadManager::Download(live, true, GameManager::Instance(), ignore, isPlayable);
    return Until([&] { return isPlayable.IsOver(); }) && isPlayable.Result();
  }
  static void Open(const char* scene) {
    GameManager::Instance()->ChangeScene(scene);
    Comes(scene);
  }
};

double Milliseconds(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

void TheLastPageLoadsTheLive(benchmark::State& state) {
  Screen::Open();
  Player::SetUpTestSuite();
  Player player;
  player.SetUp();
  if (!Player::PrepareLive()) return state.SkipWithError("there is no live");
  const auto resources = VX::VX_ResourceManager::Instance();
  constexpr double frame = 33;
  double slowest = 0, seconds = 0;
  int late = 0;
  for (auto _ : state) {
    Player::Open("LiveReadyScene");
    const double from = Now.time;
    for (bool hasBegun = false; !hasBegun || resources->QueueExecutingCount();) {
      const double began = Milliseconds(CLOCK_MONOTONIC), main = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
      World::Step(Now.real + Now.delta, true);
      Screen::Show();
      const double spent = Milliseconds(CLOCK_MONOTONIC) - began;
      hasBegun |= resources->QueueExecutingCount() > 0;
      if (hasBegun) slowest = std::max(slowest, Milliseconds(CLOCK_THREAD_CPUTIME_ID) - main);
      if (hasBegun) late += spent > frame;
      if (spent < frame) std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(frame - spent));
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
