#include "game/app/flow/widgets/common_background.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/scene_manager.h"
#include "testing/folder.h"
#include "testing/frames.h"

namespace Live {
namespace {
struct FlowTest : testing::Test {
  FlowTest() { Screen::Open({}); }
  ~FlowTest() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    World::Step();
  }
  const TestFolder folder;
};

TEST_F(FlowTest, TheCommonBackgroundGoesOverIntoTheColorsOfTheNextPage) {
  const auto page = [](const Color& color) {
    const Ref<GameObject> object = GameObject::Make("Page");
    object->Add<Canvas>()->camera = object->Add<Camera>();
    GameObject::Make("Field", object)->Add<Ui::Tint>()->color = color;
    return object;
  };
  const Ref<GameObject> dark = page(kBlack), light = page(kWhite);
  const Ref<GameObject> object = GameSystem::Instance()->CommonBackground();
  const Ref<CommonBackGround> background = object->Get<CommonBackGround>();
  const auto red = [=] { return object->GetBelow<Ui::Tint>()->color.r; };
  for (const bool isCovered : {false, true}) {
    background->Leave(dark);
    object->SetActive(true);
    background->Enter(light, isCovered);
    EXPECT_EQ(red(), isCovered) << "nobody sees the change of a covered page";
    EXPECT_EQ(object->Get<Canvas>()->camera, light->Get<Camera>());
    EXPECT_FALSE(light->Child("Field")->IsActive());
    StepSeconds(0.1f);
    if (!isCovered) EXPECT_TRUE(red() > 0 && red() < 1);
    StepSeconds(0.3f);
    EXPECT_EQ(red(), 1);
  }
  dark->Destroy();
  light->Destroy();
}

TEST_F(FlowTest, APlainColorCoversTheWayToTheTitle) {
  const Ref<GameSystem> system = GameSystem::Instance();
  EXPECT_FALSE(system->IsCovered());
  system->StartTask(system->FadeOut(0.1f));
  StepSeconds(0.2f);
  EXPECT_TRUE(system->IsCovered());
  system->StartTask(system->Uncover());
  EXPECT_TRUE(system->IsCovered());
  StepSeconds(0.2f);
  EXPECT_FALSE(system->IsCovered());
}

TEST_F(FlowTest, AddedScenesAreThereTogether) {
  const Ref<SceneManager> scenes = SceneManager::Instance();
  for (const std::vector<std::string>& added : {std::vector<std::string>{}, {"EmptyScene"}}) {
    scenes->Change("Room", added);
    EXPECT_FALSE(scenes->IsCurrentSceneName("Room"));
    EXPECT_TRUE(StepUntil([=] { return scenes->IsCurrentSceneName("Room"); }));
    for (const std::string& one : added) EXPECT_TRUE(Scene::Find(one));
    scenes->Unload(added, true);
    for (const std::string& one : added) EXPECT_FALSE(Scene::Find(one));
    scenes->Change("", {});
    World::Step();
  }
}
}  // namespace
}  // namespace Live
