// Frames of the screens with a live model, drawn at quality 1, beside those of a screen with pictures only. The times
// are those of the processor, with all threads that draw, so that other programs do not count.
#include <benchmark/benchmark.h>

#include "game/screens/member/costumes/costume_change_scene.h"
#include "game/screens/member/model/member_profile_scene.h"
#include "testing/played_game.h"
#include "testing/processor_time.h"

namespace Live {
namespace {
void Frame() {
  World::Step(Now.real + Now.delta, true);
  Screen::Show();
}

struct Page {
  explicit Page(const char* scene) {
    static const bool isReady = [] {
      PlayedGame::SetUpTestSuite();
      Screen::Open({});
      ProjectInitializer::Initialize();
      return PlayedGame::LogIn();
    }();
    SetQuality(1);
    GameManager::Instance()->ChangeScene(scene);
    if (!isReady || !PlayedGame::Comes(scene)) std::abort();
    for (int i = 0; i < 60; ++i) Frame();
  }
};

void Draw(benchmark::State& state, const char* scene, bool isPreview = false) {
  const Page page(scene);
  if (isPreview) MemberProfileScene::Instance()->ChangeView(MemberProfileScene::View::Preview);
  for (int i = 0; isPreview && i < 40; ++i) Frame();
  double all = 0, worst = 0;
  for (auto _ : state) {
    const double began = ProgramTime();
    Frame();
    const double spent = ProgramTime() - began;
    all += spent;
    worst = std::max(worst, spent);
  }
  state.counters["mean ms"] = all / double(state.iterations());
  state.counters["worst ms"] = worst;
}
BENCHMARK_CAPTURE(Draw, Pictures, "MembersScene")->Iterations(200);
BENCHMARK_CAPTURE(Draw, Home, "HomeScene")->Iterations(200);
BENCHMARK_CAPTURE(Draw, Profile, "ProfileScene")->Iterations(200);
BENCHMARK_CAPTURE(Draw, Preview, "ProfileScene", true)->Iterations(200);
BENCHMARK_CAPTURE(Draw, Closet, "ClosetScene")->Iterations(200);

// The curtain closes, she changes, and it opens again.
void ChangeCostume(benchmark::State& state) {
  const Page page("ClosetScene");
  const Ref<CostumeChangeScene> closet = World::Find<CostumeChangeScene>();
  double worst = 0, all = 0;
  int frames = 0, late = 0;
  for (auto _ : state)
    for (const int costume : {100002, 100001}) {
      closet->ChangeModel(costume);
      for (int i = 0; i < 180; ++i, ++frames) {
        const double began = ProgramTime();
        Frame();
        const double spent = ProgramTime() - began;
        all += spent;
        worst = std::max(worst, spent);
        late += spent > 33;
        if (IsWorkUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
      }
    }
  state.counters["mean ms"] = all / frames;
  state.counters["worst ms"] = worst;
  state.counters["late frames"] = late;
}
BENCHMARK(ChangeCostume)->Iterations(3);
}  // namespace
}  // namespace Live
