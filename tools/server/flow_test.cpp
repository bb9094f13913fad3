// What a player sees of a server that lacks a file: a question, and then the screen or the menu.
#include "game/app/flow/flow.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/files.h"
#include "engine/platform/screen.h"
#include "game/resources/resource_manager_logic.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/folder.h"
#include "testing/frames.h"
#include "tools/server/server.h"

namespace Live {
namespace {
Ref<Dialog> Question() {
  const Ref<VX::VX_UI_PopupBase> front = VX::VX_UI_PopupManager::FindForegroundPopup();
  return front && !front->IsBusy() ? front.As<Dialog>() : nullptr;
}

TEST(Flow, AMissingFileIsAQuestion) {
  const TestFolder folder;
  server::Server server;
  server::AddResources(server, Files::BuiltIn("") + "../served");
  setenv("GOSEN_SERVER", server.Address().c_str(), 1);
  server.Start();
  Screen::Open({});
  const Ref<Scene> entry = Scene::Load("screens/flow");
  const auto isIn = [](const std::string& scene) {
    const Ref<VX::SceneBase> current = Flow::Instance()->currentScene;
    return !Flow::Instance()->isSceneLoading() && current && current->Object()->GetScene()->name == scene;
  };
  ASSERT_TRUE(StepUntil([] { return Flow::Exist(); }));
  ASSERT_TRUE(StepUntil([&] { return isIn("songs"); }));

  const std::string address = Live::ResourceManagerLogic::GetResourceUrlBy("scene/cards");
  server.SetFaults({.path = address.substr(server.Address().size() - 1), .status = 404});
  Flow::Instance()->ChangeScene("cards");
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(StepUntil(Question)) << i;
    if (i) server.SetFaults({});
    Question()->Answered(true);
    ASSERT_TRUE(StepUntil([] { return !Question(); }));
  }
  ASSERT_TRUE(StepUntil([&] { return isIn("cards"); }));

  Flow::Instance()->ChangeScene("nowhere");
  ASSERT_TRUE(StepUntil(Question));
  Question()->Answered(false);
  EXPECT_TRUE(StepUntil([] { return !Flow::Exist(); })) << "back to the menu";

  if (entry) entry->Unload();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  for (const Ref<GameObject>& root : World::Roots()) root->Destroy();
  World::Step();
}
}  // namespace
}  // namespace Live
