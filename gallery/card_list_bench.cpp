// Benchmarks of a list of 10,000 cards.
#include <benchmark/benchmark.h>

#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/core/allocations.h"
#include "engine/platform/screen.h"
#include "engine/world.h"
#include "gallery/card_list.h"

using namespace engine;

namespace {
class Shown {
 public:
  Shown() {
    Screen::Open();
    while (scene_ && !scene_->IsLoaded()) World::Step();
    for (int i = 0; i < 60; ++i) World::Step();  // the numbers have counted up
    list = World::Find<Gallery::CardList>();
  }
  ~Shown() {
    scene_->Unload();
    World::Step();
  }
  Ref<Gallery::CardList> list;

 private:
  Ref<Scene> scene_ = Scene::Load("widgets");
};

// One frame of the list and its canvas. `speed` is how far the list scrolls in it.
void CardListMoves(benchmark::State& state, float speed) {
  const Shown shown;
  float& place = shown.list->content->localPosition.y;
  const auto frame = [&] {
    place = place < 300000 ? place + speed : 0;
    shown.list->LateUpdate();
    PrepareCanvases();
  };
  for (int i = 0; i < 600; ++i) frame();
  const size_t before = allocations;
  for (auto _ : state) frame();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
  state.counters["draws"] = double(Canvases::SheetOf(*World::Find<Canvas>())->BatchCount());
  state.counters["widgets"] = double(World::FindAll<Widget>().size());
}
BENCHMARK_CAPTURE(CardListMoves, Not, 0.f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CardListMoves, WithinARow, 0.01f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CardListMoves, Slowly, 8.f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(CardListMoves, AsFastAsItIsThrown, 100.f)->Unit(benchmark::kMicrosecond);

void CardListOpens(benchmark::State& state) {
  const Shown shown;
  const std::vector<std::shared_ptr<Gallery::Card>> cards = shown.list->DataSortList();
  for (auto _ : state) {
    shown.list->Activate(cards);
    PrepareCanvases();
  }
}
BENCHMARK(CardListOpens)->Unit(benchmark::kMillisecond);
}  // namespace
