#include <gtest/gtest.h>

#include "engine/machine.h"
#include "engine/world.h"
#include "game/ui/scene/vxe_actions_base.h"
#include "game/ui/scene/vxe_utility.h"
#include "testing/documents.h"

using namespace VX;

namespace {
int turned = 0;
class Banner : public Component {
 public:
  void Turn(int pages) { turned += pages; }
};
REGISTER(Banner, &Banner::Turn)

class TurnBanner : public Action {
  FIELDS_OF(TurnBanner, Action, _banner)
  OwnerObject _banner;

  After OnEnter() override {
    if (const auto banner = VXEUtility::GetComponentFromFsmOwner<Banner>(_banner)) banner->Turn(10);
    return Finished;
  }
};
REGISTER(TurnBanner)

class VxeActionsTest : public testing::Test {
 protected:
  // One object with this machine, and one with that below it.
  Ref<GameObject> Make(const std::string& machine, const std::string& below = R"({"states": [{"name": "idle"}]})") {
    const std::string text = R"({"name": "Screen", "components": [{"is": "Machine", "with": {"document": )" + machine +
                             R"(}}], "children": [{"name": "Below", "position": [7, 8, 9], "components": [
      {"is": "Banner"}, {"is": "Machine", "with": {"document": )" +
                             below + R"(}},
      {"is": "VXE_OnActivatedActions", "with": {"events": [{"target": "", "method": "Turn", "argument": 2},
                                                            {"target": "", "method": "Turn", "argument": 3}]}}]}]})";
    const Ref<GameObject> object = ObjectFrom(text);
    World::Step();
    return object;
  }
  void TearDown() override {
    for (const Ref<GameObject>& root : World::Roots()) root->Destroy();
    World::Step();
  }
};

TEST_F(VxeActionsTest, ALoopCountsItsPassesUntilOneBreaksIt) {
  const Ref<Machine> machine = Make(R"({
    "variables": [{"name": "index", "value": 5}, {"name": "stop", "value": false}],
    "states": [{"name": "loop", "finished": "done", "actions": [{"is": "VXE_Loop", "with": {
                  "loopCount": 3, "loopEvent": "pass", "loopIndex": {"variable": "index"},
                  "isBreak": {"variable": "stop"}}}], "on": [{"event": "pass", "to": "body"}]},
               {"name": "body"}, {"name": "done"}],
    "anywhere": [{"event": "next", "to": "loop"}]})")
                                   ->Get<Machine>();
  const auto index = [&] { return machine->Get("index").As<int>(); };
  for (int pass = 0; pass < 3; ++pass) {
    EXPECT_EQ(machine->State().Text(), "body");
    EXPECT_EQ(index(), pass);
    machine->Send("next");
  }
  EXPECT_EQ(machine->State().Text(), "done");
  EXPECT_EQ(index(), 3);

  machine->Send("next");
  machine->Set("stop", true);
  machine->Send("next");
  EXPECT_EQ(machine->State().Text(), "done");
  EXPECT_EQ(index(), 0);
  EXPECT_FALSE(machine->Get("stop").As<bool>());
  machine->Set("stop", true);
  machine->Send("next");
  EXPECT_EQ(index(), -1);
}

TEST_F(VxeActionsTest, AStateWaitsForTheMachinesBelow) {
  const Ref<GameObject> object = Make(
      R"({"states": [{"name": "ask", "finished": "done", "actions": [{"is": "VXE_CoreLogic_EventSendAndWait", "with": {
            "targetObject": "Below", "eventName": "open", "WaitStateName": "opened"}}]}, {"name": "done"}]})",
      R"({"states": [{"name": "idle"}, {"name": "opening", "on": [{"event": "go", "to": "opened"}]}, {"name": "opened"}],
          "anywhere": [{"event": "open", "to": "opening"}]})");
  const Ref<Machine> asking = object->Get<Machine>(), below = object->Child("Below")->Get<Machine>();
  EXPECT_EQ(below->State().Text(), "opening");
  World::Step();
  EXPECT_EQ(asking->State().Text(), "ask");
  below->Send("go");
  World::Step();
  EXPECT_EQ(asking->State().Text(), "done");
}

TEST_F(VxeActionsTest, ACopyKeepsThePlaceThatIsNotGiven) {
  const Ref<GameObject> object = Make(R"({"variables": [{"name": "made"}],
    "states": [{"name": "make", "actions": [{"is": "VXE_InstantiateObject", "with": {
      "targetGameObject": "Below", "rotation": [0, 90, 0], "storeObject": {"variable": "made"}}}]}]})");
  const auto made = object->Get<Machine>()->Get("made").As<Ref<GameObject>>();
  ASSERT_TRUE(made);
  EXPECT_EQ(made->Parent(), object);
  EXPECT_EQ(made->localPosition, vec3(7, 8, 9));
  EXPECT_NEAR(made->LocalAngles().y, 90, 1e-3);
}

TEST_F(VxeActionsTest, AMachineGoesOnWithoutTheComponentThatItMisses) {
  turned = 0;
  const Ref<GameObject> object = Make(R"({"states": [
    {"name": "with", "finished": "without", "actions": [{"is": "TurnBanner", "with": {"banner": "Below"}}]},
    {"name": "without", "finished": "done", "actions": [{"is": "TurnBanner"}]}, {"name": "done"}]})");
  EXPECT_EQ(turned, 10);
  EXPECT_EQ(object->Get<Machine>()->State().Text(), "done");
}

TEST_F(VxeActionsTest, ASceneWritesDownItsCalls) {
  const Ref<GameObject> below = Make(R"({"states": [{"name": "idle"}]})")->Child("Below");
  turned = 0;
  below->Get<VXE_OnActivatedActions>()->Invoke();
  EXPECT_EQ(turned, 5);
}
}  // namespace
