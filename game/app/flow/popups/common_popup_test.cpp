#include "game/app/flow/popups/common_popup.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
namespace {
class CommonPopups : public testing::Test {
 protected:
  void SetUp() override { Screen::Open({}); }
  void TearDown() override {
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    for (const Ref<GameObject>& root : World::Roots()) root->Destroy();
    World::Step();
  }
  Ref<CommonPopup> Ask() {
    const auto popup = CommonPopup::Create();
    popup->ClosedEvent.Add(VX::VX_UI_PopupManager::Instance(), [this] { told += "closed "; });
    popup->Ask(
        "?", [this] { told += "yes "; }, [this] { told += "no "; });
    Run();
    return popup;
  }
  static void Run() {
    for (int i = 0; i < 20; ++i) World::Step();
  }
  std::string told;
};

TEST_F(CommonPopups, TakeTheFirstAnswerOnly) {
  const auto popup = Ask();
  const auto buttons = popup->Object()->GetAllBelow<Button>();
  ASSERT_EQ(buttons.size(), 2u) << "the third one is not needed";
  EXPECT_LT(popup->Object()->GetBelow("No")->localPosition.x, popup->Object()->GetBelow("Yes")->localPosition.x);
  for (const char* name : {"Yes", "No", "Yes"}) popup->Object()->GetBelow(name)->Get<Button>()->Clicked();
  popup->OnBackKey();
  Run();
  EXPECT_EQ(told, "yes closed ");
  EXPECT_FALSE(popup);
}

TEST_F(CommonPopups, TakeTheBackKeyForNo) {
  Ask()->OnBackKey();
  Run();
  EXPECT_EQ(told, "no closed ");
  const auto popup = Ask();
  popup->OnBackKeyAction = [this] { told += "back "; };
  popup->OnBackKey();
  Run();
  EXPECT_EQ(told, "no closed back closed ");
}

TEST_F(CommonPopups, SayThatTheyEndWithTheirScene) {
  const Ref<Scene> before = Scene::Active(), room = Scene::Make("room");
  room->MakeActive();
  Ask();
  before->MakeActive();
  room->Unload();
  EXPECT_EQ(told, "closed ");
}
}  // namespace
}  // namespace Live
