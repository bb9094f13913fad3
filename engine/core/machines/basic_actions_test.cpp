#include "testing/actions.h"

namespace engine {
namespace {
enum class Size { Small, Large };
NAMES(Size, Small, Large)
ACTION(Measure, Size& _size, std::vector<int>& _weights) {
  _size = Size::Large;
  _weights = {7, 8};
}

TEST(BasicActions, Decide) {
  const struct {
    const char *action, *with, *event;
  } cases[] = {{"If", R"("value": true)", "yes"},
               {"If", "", "no"},
               {"Compare", R"("value": 2, "with": 10)", "less"},
               {"Compare", R"("value": 2.5, "with": 2)", "more"},
               {"Compare", R"("value": "b", "with": "b")", "equal"},
               {"Compare", R"("value": "b", "with": "a")", "more"}};
  for (const auto& [action, with, event] : cases) {
    const bool isIf = action == std::string("If");
    const std::vector<std::string> events =
        isIf ? std::vector<std::string>{"yes", "no"} : std::vector<std::string>{"less", "equal", "more"};
    EXPECT_EQ(OneAction(action, with, {}, events).State(), event) << action << with;
  }
  EXPECT_EQ(OneAction("If", R"("value": true)", {}, {"no"}).State(), "Done") << "it goes on";
}

TEST(BasicActions, WorkWithTheVariablesOfOthers) {
  const auto machine = RunMachine(R"({"variables": [{"name": "size"}, {"name": "weights"},
      {"name": "weight"}, {"name": "sum", "value": 1}], "states": [
    {"name": "Measure", "on": [{"event": "Large", "to": "Sum"}], "actions": [
      {"is": "Measure", "with": {"size": {"variable": "size"}, "weights": {"variable": "weights"}}},
      {"is": "Compare", "with": {"value": {"variable": "size"}, "with": "Large", "equal": "Large"}}]},
    {"name": "Sum", "finished": "Rest", "actions": [
      {"is": "GetItem", "with": {"list": {"variable": "weights"}, "index": 1, "item": {"variable": "weight"}}},
      {"is": "GetItem", "with": {"list": {"variable": "weights"}, "index": 2, "item": {"variable": "weight"}}},
      {"is": "Add", "with": {"variable": {"variable": "sum"}, "number": 2.0}},
      {"is": "WaitSeconds", "with": {"seconds": 0.1}}]},
    {"name": "Rest", "actions": [{"is": "SetVariable", "with": {"variable": {"variable": "size"}, "value": "Small"}}]}]})");
  EXPECT_TRUE(machine->State() == "Sum") << "it waits";
  for (int i = 0; i < 10; ++i) World::Step();
  EXPECT_TRUE(machine->State() == "Rest");
  EXPECT_EQ(machine->Get("weight").As<int>(), 8);
  EXPECT_EQ(machine->Get("sum").As<int>(), 3);
  EXPECT_EQ(machine->Get("size").As<Size>(), Size::Small) << "its name is enough";
  machine->Object()->Destroy();
  World::Step();
}
}  // namespace
}  // namespace engine
