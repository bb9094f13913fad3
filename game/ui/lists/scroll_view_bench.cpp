// A list of 10,000 rows in four columns, each with a picture, texts, a button and a toggle.
#include <benchmark/benchmark.h>

#include <numeric>

#include "engine/button.h"
#include "engine/canvas/canvases.h"
#include "engine/canvas/sheet.h"
#include "engine/core/allocations.h"
#include "engine/platform/screen.h"
#include "engine/text.h"
#include "game/ui/lists/scroll_view.h"
#include "testing/documents.h"

namespace VX {
namespace {
class BenchCell : public VX_ScrollViewCellBase {
  FIELDS_OF(BenchCell, VX_ScrollViewCellBase, title_, level_)

 public:
  void Show(int number) {
    title_->text = Format("Title {0}", number % 50);
    level_->text = Format("Lv.{0}", number % 60);
  }

 private:
  Ref<Text> title_, level_;
};
REGISTER(BenchCell)

class BenchList : public VX_ScrollViewBase<BenchCell, int> {
  FIELDS_OF(BenchList, VX_ScrollViewBase)

  int MaxSubCellCount() const override { return 4; }
  void SetTheContents(BenchCell& cell, int, const int& number) override { cell.Show(number); }
};
REGISTER(BenchList)

constexpr std::string_view kDocument = R"({"name": "List", "size": [1216, 584], "components": [
  {"is": "Mask"}, {"is": "BenchList", "with": {"content": "Rows", "cellBase": "Rows/Cell"}}],
  "children": [{"name": "Rows", "children": [{"name": "Cell", "size": [292, 128],
    "components": [{"is": "Plate"}, {"is": "BenchCell", "with": {"title": "Title", "level": "Level"}}],
    "children": [
      {"name": "Portrait", "position": [-80, 0], "size": [96, 96], "components": [{"is": "Image"}]},
      {"name": "Title", "position": [55, 35], "size": [158, 25], "components": [{"is": "Text"}]},
      {"name": "Level", "position": [55, 10], "size": [158, 22], "components": [{"is": "Text"}]},
      {"name": "Train", "position": [28, -28], "size": [104, 36], "components": [{"is": "Plate"}, {"is": "Button"}]},
      {"name": "Like", "position": [110, -28], "size": [42, 42], "components": [{"is": "Plate"}, {"is": "Toggle"}]}
    ]}]}]})";

struct Shown {
  Shown() {
    Screen::Open();
    canvas->Add<Canvas>();
    list = ObjectFrom(kDocument, canvas)->Get<BenchList>();
    std::iota(numbers.begin(), numbers.end(), 0);
    list->Activate(numbers);
    World::Step();
  }
  ~Shown() {
    canvas->Destroy();
    World::Step();
  }
  Ref<GameObject> canvas = GameObject::Make("canvas");
  Ref<BenchList> list;
  std::vector<int> numbers = std::vector<int>(10000);
};

// One frame of the list and its canvas. `speed` is how far the list scrolls in it.
void ListMoves(benchmark::State& state, float speed) {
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
  state.counters["draws"] = double(Canvases::SheetOf(*shown.canvas->Get<Canvas>())->BatchCount());
}
BENCHMARK_CAPTURE(ListMoves, Not, 0.f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ListMoves, Slowly, 8.f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ListMoves, AsFastAsItIsThrown, 100.f)->Unit(benchmark::kMicrosecond);

void ListOpens(benchmark::State& state) {
  const Shown shown;
  for (auto _ : state) {
    shown.list->Activate(shown.numbers);
    PrepareCanvases();
  }
}
BENCHMARK(ListOpens)->Unit(benchmark::kMillisecond);
}  // namespace
}  // namespace VX
