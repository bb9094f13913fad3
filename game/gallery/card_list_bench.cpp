// The list of cards as it is shown: 125 cards of 4 widgets, each made of several pieces.
#include <benchmark/benchmark.h>

#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/program/screen.h"
#include "engine/world.h"

using namespace engine;

namespace {
void CardList(benchmark::State& state, float speed) {
  Screen::Open();
  const Ref<Scene> scene = Scene::Load("gallery/widgets");
  while (scene && !scene->IsLoaded()) World::Step();
  for (int i = 0; i < 60; ++i) World::Step();  // the numbers have counted up
  const Ref<ScrollArea> list = World::Find<ScrollArea>();
  if (!list) return state.SkipWithError("there is no list");
  float& place = list->content->localPosition.y;
  for (auto _ : state) {
    place = place < 3000 ? place + speed : 0;
    PrepareCanvases();
  }
  state.counters["draws"] = double(Canvases::SheetOf(*World::Find<Canvas>())->BatchCount());
  state.counters["widgets"] = double(World::FindAll<Widget>().size());
  scene->Unload();
}
BENCHMARK_CAPTURE(CardList, Stays, 0.f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CardList, Scrolls, 8.f)->Unit(benchmark::kMicrosecond);
}  // namespace
