// What a picture of a screen costs when only what moves is drawn, beside the same picture drawn as a whole. Both have
// the quality of a slow machine, and the times are those of the processor with all its threads.
#include <benchmark/benchmark.h>

#include "testing/played_game.h"
#include "testing/processor_time.h"
#include "testing/still_picture.h"

namespace Live {
namespace {
void DrawScreen(benchmark::State& state, const char* scene, bool isWhole) {
  static const bool isReady = [] {
    PlayedGame::SetUpTestSuite();
    Screen::Open({});
    ProjectInitializer::Initialize();
    return PlayedGame::LogIn();
  }();
  if (!isReady) return state.SkipWithError("the login has failed");
  SetQuality(1);
  const auto step = [] {
    World::Step(Now.real + Now.delta, true);
    Screen::Show();
  };
  if (!Scene::Find(scene)) {
    GameManager::Instance()->ChangeScene(scene);
    do step();
    while (GameManager::Instance()->IsChanging() || IsWorkUnderWay());
    for (int i = 0; i < 120; ++i) step();
  }
  const OnlyChanges onlyChanges;
  for (auto _ : state) {
    if (isWhole) StillPicture::Renew();
    step();
  }
}
#define SCREEN(name)                                              \
  BENCHMARK_CAPTURE(DrawScreen, name##Whole, #name "Scene", true) \
      ->MeasureProcessCPUTime()                                   \
      ->Iterations(200)                                           \
      ->Unit(benchmark::kMillisecond);                            \
  BENCHMARK_CAPTURE(DrawScreen, name, #name "Scene", false)       \
      ->MeasureProcessCPUTime()                                   \
      ->Iterations(200)                                           \
      ->Unit(benchmark::kMillisecond);
SCREEN(CardList)
SCREEN(Mission)
SCREEN(MusicSelect)
SCREEN(Story)
SCREEN(Profile)
SCREEN(Closet)
SCREEN(Home)
SCREEN(MainStory)
}  // namespace
}  // namespace Live
