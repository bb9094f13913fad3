/*
 * Tests that run actions of state machines from JSON texts and then read the variables which the
 * actions wrote. The first three go through Act, which puts one action into a state, fills "flags"
 * with Left and Top, and enters the state by an event. The last two build machines of their own,
 * because one needs toggles below the machine's object and the other an action that works from the
 * start.
 */
#include "engine/button.h"
#include "game/framework/utility/value_container.h"
#include "testing/actions.h"

namespace VX {
namespace {
enum class Side { Left = 1, Right = 2, Top = 4, Bottom = 8 };
NAMES(Side, Left, Right, Top, Bottom)

// Runs one action on variables, of which `flags` has the type of the enumeration.
struct Act {
  // The action waits in a second state that the event "Act" enters, so "flags" can be filled
  // before it runs. `with` holds the members of its inputs without braces and must not end with a
  // comma.
  Act(const std::string& action, const std::string& with) {
    machine = RunMachine(R"({"variables": {"flags": null, "result": null, "to": null},
      "states": {"Rest": {}, "Act": {"actions": [{")" +
                         action + "\": {" + with + R"(}}]}}, "anywhere": {"Act": "Act"}})");
    machine->Set("flags", Side(5));  // Left and Top
    machine->Send("Act");
  }
  ~Act() {
    machine->Object()->Destroy();
    World::Step();
  }
  Ref<Machine> machine;
};
// Ends with a comma and a space so that more members can follow. Whoever adds none has to cut
// these two characters off.
constexpr const char* kFlags = R"("enumVariable": {"variable": "flags"}, )";

// All cases start from 5, which is 1 + 4. The first clears 1 and sets 2 and 8, which gives 14. In
// the second, 2 has no partner in "var" and stays as it was, so only 1 is cleared and 4 remains.
TEST(BitFlags, KeepTheTypeOfTheirEnumeration) {
  const struct {
    const char *action, *with;
    int result;
  } cases[] = {{"VX_Enum_SetBitFlags", R"("compareTo": [1, 2, 8], "var": [false, true, true])", 4 + 2 + 8},
               {"VX_Enum_SetBitFlags", R"("compareTo": [1, 2], "var": [false])", 4},
               {"VX_Enum_AllClearBitFlags", "", 0}};
  for (const auto& [action, with, result] : cases) {
    const std::string all = kFlags + std::string(with);
    const Act run(action, *with ? all : all.substr(0, all.size() - 2));
    EXPECT_EQ(run.machine->Get("flags"), Value(Side(result))) << action;
  }
}

// The flags are 5 again. An entry counts as contained when all its bits are there: 3 is not,
// though it shares 1 with 5, while 0 is, having no bits. NONE_AND wants every entry missing,
// NONE_OR at least one, so [1, 2] passes the latter by its 2. Empty lists satisfy the two AND
// kinds and fail the two OR kinds.
TEST(BitFlags, AreContainedInEachOther) {
  const struct {
    const char *type, *sets;
    bool result;
  } cases[] = {{"AND", "[]", true},       {"OR", "[]", false},         {"NONE_AND", "[]", true},
               {"NONE_OR", "[]", false},  {"AND", "[1, 4]", true},     {"AND", "[1, 2]", false},
               {"OR", "[2, 4]", true},    {"OR", "[3]", false},        {"OR", "[0]", true},
               {"NONE_AND", "[2]", true}, {"NONE_OR", "[1, 2]", true}, {"NONE_OR", "[1]", false}};
  for (const auto& [type, sets, result] : cases) {
    // The variable for the result is passed as an argument, since braces within the pattern mark
    // places to fill.
    const Act run("VX_Enum_ContainBitFlag", Format(R"({0}"compareTo": {1}, "checkType": "{2}",
                                                     "result": {3})",
                                                   kFlags, sets, type, R"({"variable": "result"})"));
    EXPECT_EQ(run.machine->Get("result").As<bool>(), result) << type << sets;
  }
}

TEST(Values, AreChosenByAnEnumeration) {
  // Entries are compared as whole numbers: 5 contains the bit 1, yet "five" is chosen and not
  // "one".
  const Act run("VX_Enum_SetVar",
                kFlags + std::string(R"("compareTo": [1, 5], "var": ["one", "five"], "result": {"variable": "to"})"));
  EXPECT_EQ(run.machine->Get("to"), Value("five"));
}

TEST(Values, OfTogglesAreGivenAsNumbersAndAsTexts) {
  const Ref<Machine> machine = RunMachine(R"({"variables": {"numbers": null, "texts": null}, "states": {"Rest": {},
    "Act": {"actions": [{"LIVE_ValueContainerActions_SearchAndGetValues": {
      "useIntValue": true, "intValues": {"variable": "numbers"},
      "useStringValue": true, "stringValues": {"variable": "texts"}}}]}}, "anywhere": {"Act": "Act"}})");
  // One value is a number and the other a text, and both lists must still hold both, in the order
  // in which the toggles were made.
  for (const Value& value : {Value(7), Value("4")}) {
    const Ref<GameObject> toggle = GameObject::Make("Toggle", machine->Object());
    toggle->Add<Toggle>()->SetOn(true);
    toggle->Add<ValueContainer>()->SetValue(value);
  }
  machine->Send("Act");
  EXPECT_EQ(machine->Get("numbers").As<std::vector<int>>(), (std::vector<int>{7, 4}));
  EXPECT_EQ(machine->Get("texts").As<std::vector<std::string>>(), (std::vector<std::string>{"7", "4"}));
  machine->Object()->Destroy();
  World::Step();
}

TEST(RepeatedActions, WorkInEachFrameIfTheyAreToldTo) {
  // "Rest" is entered at the start, so 7 has become 2 before any frame passes. The 9 set
  // afterwards turns into 4 in the next frame if the action repeats, and otherwise stays.
  for (const bool isRepeated : {false, true}) {
    const Ref<Machine> machine = RunMachine(R"({"variables": {"left": 7}, "states": {"Rest": {"actions": [
      {"VX_IntRemainder": {"intVariable": {"variable": "left"}, "remainder": 5, "everyFrame": )" +
                                            std::string(isRepeated ? "true" : "false") + "}}]}}}");
    EXPECT_EQ(machine->Get("left").As<int>(), 2);
    machine->Set("left", 9);
    World::Step();
    EXPECT_EQ(machine->Get("left").As<int>(), isRepeated ? 4 : 9);
    machine->Object()->Destroy();
    World::Step();
  }
}
}  // namespace
}  // namespace VX
