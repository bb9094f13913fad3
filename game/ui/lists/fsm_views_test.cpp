#include "game/ui/lists/fsm_views.h"

#include "testing/canvas.h"

namespace VX {
namespace {
class FsmViews : public CanvasFixture {};

// What the machine of a cell relies on: it hears of a row, and finds one that came before it listened.
TEST_F(FsmViews, TellTheMachinesOfCellsWhatToDraw) {
  const auto view = Show<VX_FsmScrollView>(R"({"name": "View", "size": [300, 400],
    "components": [{"is": "VX_FsmScrollView", "with": {"content": "Rows", "cellBase": "Rows/Cell"}}],
    "children": [{"name": "Rows", "children": [
      {"name": "Cell", "size": [300, 100], "components": [{"is": "VX_FsmScrollViewCell"}]}]}]})");
  int activated = 0;
  view->Activated.Add(view, [&] { ++activated; });
  std::vector<CommonRow> rows;
  for (int i = 0; i < 100; ++i) rows.push_back(std::make_shared<CommonData>(i));
  rows[1] = nullptr;  // a row that is no record
  view->Activate(rows);
  EXPECT_EQ(activated, 1);
  EXPECT_TRUE(rows[0]->waitUpdate);
  EXPECT_FALSE(rows[50]->waitUpdate) << "no cell shows it";

  std::string drawn;
  for (const Ref<VX_FsmScrollViewCell>& cell : view->CellList())
    cell->Updated.Add(cell, [&drawn, cell] {
      drawn += Format("{0} ", cell->InData()->dataIndex);
      cell->InData()->waitUpdate = false;
    });
  view->GetCellByIndex(0)->UpdateCell();
  view->GetCellByIndex(1)->UpdateCell();
  view->SetScrollPositionByIndex(4, false);
  EXPECT_EQ(drawn, "0 7 8 9 ");
  EXPECT_FALSE(rows[9]->waitUpdate);
}
}  // namespace
}  // namespace VX
