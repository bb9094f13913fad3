#include "game/ui/scene/scene_base.h"

#include <gtest/gtest.h>

#include "engine/world.h"
#include "testing/documents.h"

using namespace VX;

namespace {
std::string told;

// Takes part in two phases, and needs some frames for the first.
class Part : public Component, public IOnActiveBegin, public IOnActivated {
 public:
  Task OnActiveBegin() override {
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    told += Object()->name;
    if (frames > 2) Fail("on purpose");
  }
  void OnActivated() override { told += "!" + Object()->name; }
  int frames = 0;
};

// Answers the phase by resting in its state, once it is told that it may.
constexpr const char* kMachine = R"({"name": "Machine", "components": [{"is": "Machine", "with": {"document": {
  "states": [{"name": "idle"}, {"name": "work", "on": [{"event": "go", "to": "Finish OnActiveBegin"}]},
             {"name": "Finish OnActiveBegin"}, {"name": "activated"}],
  "anywhere": [{"event": "VX/SceneBase/OnActiveBegin", "to": "work"},
               {"event": "VX/SceneBase/OnActivated", "to": "activated"}]}}}]})";

TEST(SceneBaseTest, APhaseLastsUntilAllPartsAndMachinesAreDone) {
  const Ref<Scene> scene = Scene::Make("scene"), before = Scene::Active();
  scene->MakeActive();
  const Ref<VX_UI_Scene> root = GameObject::Make("Root")->Add<VX_UI_Scene>();
  const Ref<Part> failing = GameObject::Make("a", root->Object())->Add<Part>();
  const Ref<Part> hidden = GameObject::Make("b")->Add<Part>();
  failing->frames = 3;
  hidden->Object()->SetActive(false);
  hidden->frames = 1;
  const Ref<Machine> machine = ObjectFrom(kMachine)->Get<Machine>();

  told.clear();
  Task phase = root->OnActiveBegin();
  EXPECT_TRUE(phase.Step());
  EXPECT_FALSE(machine->State()) << "nothing before the root has started";
  for (int i = 0; i < 6; ++i) {
    World::Step();
    EXPECT_TRUE(phase.Step());
  }
  EXPECT_EQ(told, "ba");
  machine->Send("go");
  World::Step();
  EXPECT_FALSE(phase.Step());

  root->OnActivated();
  EXPECT_EQ(told, "ba!a!b");
  EXPECT_EQ(machine->State().Text(), "activated");
  scene->Unload();
  before->MakeActive();
  World::Step();
}
}  // namespace
