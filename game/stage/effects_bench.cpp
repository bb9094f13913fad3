// What the effects of a concert cost. Each frame is drawn with an effect and without it, in turns, so that other
// programs disturb both alike. Times are those of all cores together, at a moment that shows the audience and much
// paper.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/core/allocations.h"
#include "engine/platform/screen.h"
#include "engine/render/gl.h"
#include "game/live/data/data_sources.h"
#include "game/stage/concert.h"
#include "game/stage/effects/confetti_effect.h"
#include "game/stage/effects/light_map_volume.h"
#include "game/stage/effects/psyllium_controller.h"
#include "game/stage/effects/reflection_plane.h"
#include "testing/processor_time.h"
#include "testing/served_files.h"

using namespace engine;
using namespace Live;

namespace {
enum Effect { Audience, Paper, Lamps, Mirror };
void Show(const GameObject& concert, Effect effect, bool isSeen) {
  if (effect == Audience) PsylliumController::SetDispFlag(isSeen);
  if (effect == Paper)
    for (const auto& one : concert.GetAllBelow<ConfettiEffect>(Search::All)) one->isHidden = !isSeen;
  if (effect == Lamps)
    for (const auto& one : concert.GetAllBelow<LightMapVolume>(Search::All)) one->Object()->SetActive(isSeen);
  if (effect == Mirror)
    for (const auto& one : concert.GetAllBelow<ReflectionPlane>(Search::All)) one->SetEnabled(isSeen);
}

void CostOfEffects(benchmark::State& state) {
  const auto effect = Effect(state.range(0));
  Screen::Open({.width = 1280, .height = 720});
  const ServedFiles files;
  const Ref<Concert> concert = Copy(BuiltIn<Concert>("stage/concert"));
  concert->Object()->Child("Cover")->SetActive(false);
  SetQuality(int(state.range(1)));
  InGame::ScoreEngine director;
  const auto song = DataSources::LoadBuiltInComplex({.danceId = 1});
  bool isReady = false;
  concert->StartTask([&]() -> Task {
    co_await concert->LoadCharacters(song);
    isReady = true;
  });
  while (!isReady) World::Step();
  concert->Follow(director, [&] { return director.ElapsedTime(); });
  director.Play(song);
  constexpr double moment = 39.7;
  while (director.ElapsedTime() < moment) {
    director.Update(director.ElapsedTime() + 1.0 / 60);
    World::Step(Now.real + Now.delta, false);
  }
  std::vector<double> times[2];
  bool isSeen = true;
  size_t asked[2] = {};
  for (auto _ : state) {
    Show(*concert->Object(), effect, isSeen);
    World::Step(Now.real + Now.delta, false);  // takes up the change
    const double before = ProgramTime();
    const size_t already = allocations;
    World::Step(Now.real + Now.delta, true);
    asked[isSeen] = allocations - already;  // the last frame counts: everything has been seen before
    uint32_t pixel = 0;                     // reading one pixel waits for the whole frame
    gl.ReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    times[isSeen].push_back(ProgramTime() - before);
    isSeen = !isSeen;
  }
  const auto median = [&](int which) {
    std::ranges::sort(times[which]);
    return times[which][times[which].size() / 2];
  };
  state.counters["with_ms"] = median(1);
  state.counters["without_ms"] = median(0);
  state.counters["allocations"] = double(asked[1]);
  state.counters["allocations_without"] = double(asked[0]);
  concert->Object()->DestroyNow();
  World::Step();
}
BENCHMARK(CostOfEffects)
    ->ArgNames({"effect", "quality"})
    ->ArgsProduct({{Audience, Paper, Lamps}, {0, 1, 2}})
    ->Args({Mirror, 2})
    ->Args({Lamps, 3})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
}  // namespace
