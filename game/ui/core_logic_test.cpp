/*
 * Drives CoreLogic's broadcasts and variable setters against small state machines built from JSON.
 * The tests step the returned Task by hand and call World::Step in between, so that they can look
 * at the machines at each stage of a wait. TearDown destroys whatever stands in the World, else
 * the next broadcast would also find the machines of the test before.
 */
#include "game/ui/machine_data.h"
#include "testing/documents.h"

#include <gtest/gtest.h>

using namespace VX;

namespace {
// Answers "ask" a frame later, by resting in "done".
constexpr const char* kMachine = R"({"name": "Screen", "components": [{"is": "Machine", "with": {"document": {
  "states": [{"name": "idle"}, {"name": "work", "on": [{"event": "go", "to": "done"}]}, {"name": "done"}],
  "anywhere": [{"event": "ask", "to": "work"}]}}}]})";

class CoreLogicTest : public testing::Test {
 protected:
  Ref<Machine> Make() {
    const Ref<GameObject> object = ObjectFrom(kMachine);
    World::Step();
    return object->Get<Machine>();
  }
  void TearDown() override {
    for (const Ref<GameObject>& root : World::Roots()) root->Destroy();
    World::Step();
  }
};

TEST_F(CoreLogicTest, WaitsForAllThatTakeTheEvent) {
  const Ref<Machine> one = Make(), two = Make(), hidden = Make();
  // This one never gets "go". If inactive machines counted, the wait below could not end.
  hidden->Object()->SetActive(false);
  Task wait = CoreLogic::BroadcastEventFinishWait("ask", "done");
  EXPECT_EQ(one->State().Text(), "idle");  // it sends with its first step
  EXPECT_TRUE(wait.Step());
  EXPECT_EQ(one->State().Text(), "work");
  // From here on "one" rests in "done" while "two" is still in "work", so the wait has to go on.
  one->Send("go");
  World::Step();
  EXPECT_TRUE(wait.Step());
  two->Object()->Destroy();  // who has gone is not waited for
  World::Step();
  EXPECT_FALSE(wait.Step());
  // "one" is in "done" by now, and "go" is listed for "work" alone.
  EXPECT_FALSE(CoreLogic::BroadcastEventToTarget(one, "go"));  // only one state takes it
  // No machine takes this event, so the task is over with its first step instead of waiting for a
  // state that nobody will reach.
  EXPECT_FALSE(CoreLogic::BroadcastEventFinishWait("unknown", "done").Step());
}

TEST_F(CoreLogicTest, TheFirstReachedStateAnswers) {
  const Ref<Machine> machine = Make();
  std::string reached;
  // The machine has no state "failed". Both callbacks append to one string, so a wrong or a second
  // call would show in it.
  Task wait = CoreLogic::BroadcastEventAnyFinishWait(
      machine, "ask", {{"failed", [&] { reached += "failed"; }}, {"done", [&] { reached += "done"; }}});
  EXPECT_TRUE(wait.Step());
  machine->Send("go");
  World::Step();
  EXPECT_FALSE(wait.Step());
  EXPECT_EQ(reached, "done");
}

struct Place {
  std::string name;
  int score = 0;
  FIELDS(Place, name, score)
};
TEST_F(CoreLogicTest, MachinesReadTheMembersOfRecords) {
  const Ref<Machine> machine = ObjectFrom(R"({"name": "Ranking", "components": [{"is": "Machine", "with": {"document": {
    "variables": {"name": "", "score": 0, "places": null}, "states": [{"name": "idle"}, {"name": "shown"}],
    "anywhere": [{"event": "show", "to": "shown"}]}}}]})")
                                   ->Get<Machine>();
  CoreLogic::SetHashtableDatasToFsmVariable(machine, Place{"花", 7});
  EXPECT_EQ(machine->Get("name").As<std::string>(), "花");
  EXPECT_EQ(machine->Get("score").As<int>(), 7);

  // The rows are numbered from 0 in the order of the vector, so {"道", 5} gets the dataIndex 1. The
  // event goes out as well, which the state "shown" proves.
  CoreLogic::BroadcastFsmArrayHashtableData(std::vector<Place>{{"花", 7}, {"道", 5}}, machine, "places", "show");
  const auto rows = CoreLogic::ConvertFsmArrayToList<std::shared_ptr<CommonData>>(machine->Get("places"));
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[1]->dataIndex, 1);
  EXPECT_EQ(rows[1]->dic.GetValue("score").As<int>(), 5);
  EXPECT_EQ(machine->State().Text(), "shown");

  // Errors may have been logged before, so the difference counts: one for a text given to a
  // number, one for a name that the machine does not have. The refused text leaves the 7 in place.
  const int errors = LoggedErrors();
  EXPECT_FALSE(CoreLogic::SetFsmVariableByName(machine, "score", "five"));
  EXPECT_FALSE(CoreLogic::SetFsmVariableByName(machine, "rank", 1));
  EXPECT_EQ(LoggedErrors(), errors + 2);
  EXPECT_EQ(machine->Get("score").As<int>(), 7);
}
}  // namespace
