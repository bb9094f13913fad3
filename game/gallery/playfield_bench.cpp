// What the notes cost in the densest second of the song: touches, judging, the shapes of all that is seen.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/program/screen.h"
#include "engine/world.h"
#include "game/gallery/playfield.h"

using namespace engine;

namespace {
void PlayTheDensestSecond(benchmark::State& state) {
  Screen::Open({.width = 1280, .height = 720});
  const Ref<Scene> scene = Scene::Load("gallery/playfield");
  while (scene && !scene->IsLoaded()) World::Step();
  const Ref<Gallery::Playfield> field = World::Find<Gallery::Playfield>();
  if (!field) return state.SkipWithError("the playfield is not there");
  const Ref<Canvas> canvas = field->Object()->GetAbove<Canvas>();
  const Ref<SoundSource> song = World::Find<SoundSource>();
  while (song->GetStatus() != SoundSource::Playing) World::Step();
  song->Play(88);
  const auto step = [] { World::Step(Now.real + Now.delta, true); };
  size_t batches = 0;
  for (int i = 0; i < 60; ++i) {
    step();
    batches = std::max(batches, Canvases::SheetOf(*canvas)->BatchCount());
  }
  state.counters["draws"] = double(batches);

  song->Play(88);
  step();
  field->SetEnabled(false);  // from here on it is called below, and not by the world
  Shape shape;
  for (auto _ : state) {
    step();
    const auto start = std::chrono::steady_clock::now();
    field->Update();
    shape.Clear();
    field->Build(shape);
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  scene->Unload();
  World::Step();
}
BENCHMARK(PlayTheDensestSecond)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(90);
}  // namespace
