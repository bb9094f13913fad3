#include "game/ui/lists/fsm_views.h"
#include "testing/actions.h"
#include "testing/canvas.h"

namespace VX {
namespace {
// A screen with three rows and one cell original, whose machine writes what it draws into the row.
constexpr const char* kScreen = R"({"name": "Screen", "size": [300, 400],
  "KIND": {"PARTS"},
  "Machine": {
    "variables": {"rows": null, "name": "nobody", "level": 1, "found": null, "index": 0, "drawn": "", "tapped": null},
    "states": {
      "Make": {
        "actions": [
          {"VX_FsmCommonData_CreateDataList": {
            "count": 3, "dataList": {"variable": "rows"},
            "datas": [{"variable": "name"}, {"variable": "level"}, {"variable": "drawn"}]}},
          {"FillRows": {"dataList": {"variable": "rows"}, "data": {"variable": "level"}, "items": [7, 8, 9]}},
          {"KIND_CreateCellList": {"dataList": {"variable": "rows"}}}
        ],
        "finished": "Rest"
      },
      "Rest": {},
      "Find": {
        "actions": [
          {"KIND_FindCellByData": {"data": {"variable": "name"}, "cell": {"variable": "found"}}},
          {"KIND_GetDataByDataIndex": {"dataIndex": 2, "data": {"variable": "drawn"}}}
        ]
      },
      "Change": {
        "actions": [
          {"KIND_SetDataByDataIndex": {"dataIndex": 2, "data": {"variable": "name"}}}, {"KIND_UpdateAllCell": {}}
        ],
        "finished": "Rest"
      }
    },
    "anywhere": {"Find": "Find", "Change": "Change"}
  },
  "children": {"Rows": {"children": {"Cell": {
    "size": [300, 100],
    "CELL": {},
    "Machine": {
      "variables": {"name": "", "drawn": ""},
      "states": {
        "Wait": {"actions": [{"CELL_WaitUpdateCell": {"sendEvent": "Draw"}}], "on": {"Draw": "Draw"}},
        "Draw": {
          "actions": [
            {"CELL_GetDatas": {"datas": [{"variable": "name"}]}},
            {"SetVariable": {"variable": {"variable": "drawn"}, "value": {"variable": "name"}}},
            {"CELL_SetData": {"data": {"variable": "drawn"}}}, {"CELL_UpdateCellEnd": {}}
          ],
          "finished": "Wait"
        }
      }
    }
  }}}}})";

std::string With(std::string text, const std::vector<std::pair<std::string, std::string>>& words) {
  for (const auto& [word, by] : words)
    for (size_t at; (at = text.find(word)) != text.npos;) text.replace(at, word.size(), by);
  return text;
}

struct Kind {
  const char *view, *cell, *parts;
};
class ViewActions : public CanvasFixture, public testing::WithParamInterface<Kind> {};

TEST_P(ViewActions, LetMachinesFillAndDrawRows) {
  const auto& [view, cell, parts] = GetParam();
  const std::string text = With(kScreen, {{"KIND", view}, {"CELL", cell}, {"\"PARTS\"", parts}});
  const Ref<Machine> machine = Show<Machine>(text);
  const auto send = [&](Id event, Id variable) {
    machine->Send(event);
    return machine->Get(variable);
  };
  const auto steps = [] {
    for (int i = 0; i < 3; ++i) World::Step();
  };
  steps();
  ASSERT_TRUE(machine->State() == "Rest");
  EXPECT_EQ(send("Find", "drawn").As<std::string>(), "nobody") << "the cells have drawn their rows";
  EXPECT_TRUE(machine->Get("found").As<Ref<GameObject>>());

  machine->Set("name", "Mia");
  EXPECT_FALSE(send("Find", "found").As<Ref<GameObject>>()) << "no row has this name";
  machine->Send("Change");
  steps();
  const auto found = send("Find", "found").As<Ref<GameObject>>();
  ASSERT_TRUE(found);
  EXPECT_EQ(found->Get<VX_FsmCell>()->InData()->dataIndex, 2);
  EXPECT_EQ(found->Get<VX_FsmCell>()->InData()->dic.GetValue("level").As<int>(), 9);
  EXPECT_EQ(machine->Get("drawn").As<std::string>(), "Mia");
}
INSTANTIATE_TEST_SUITE_P(
    Kinds, ViewActions,
    testing::Values(Kind{"VX_FsmScrollView", "VX_FsmScrollViewCell", R"("content": "Rows", "cellBase": "Rows/Cell")"},
                    Kind{"VX_FsmAnimationScrollView", "VX_FsmAnimationScrollCell", R"("cellBase": "Rows/Cell")"},
                    Kind{"VX_FsmSlideView", "VX_FsmSlideViewCell",
                         R"("contentsParent": "Rows", "contentsResource": "Rows/Cell", "drawContentsNum": 5)"}),
    [](const auto& kind) { return std::string(kind.param.view); });

TEST(ViewWords, AreCheckedWhenTheyArePacked) {
  EXPECT_EQ(CheckDocument<MachineDocument>(R"({"states": {"A": {"actions": [
      {"VX_FsmCommonData_SetData": {"data": "Mia"}},
      {"VX_FsmSlideView_FindCell": {"cel": {"variable": "cell"}}},
      {"VX_FsmScrollView_OnTap": {"sendEvent": "Tapped"}}]}}})",
                                           "m.json"),
            (Mistakes{"m.json:2: VX_FsmCommonData_SetData.data: expected a variable",
                      "m.json:3: VX_FsmSlideView_FindCell.cel: there is no such field; there are view, dataIndex, cell",
                      "m.json:4: VX_FsmScrollView_OnTap.sendEvent: the machine has no event Tapped"}));
}
}  // namespace
}  // namespace VX
