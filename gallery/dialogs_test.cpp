#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/frame.h"
#include "engine/machine.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "game/app/flow/dialog.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/frames.h"

using namespace engine;
using Live::Dialog;
using VX::VX_UI_PopupManager;

namespace {
class Dialogs : public testing::Test {
 protected:
  void SetUp() override {
    Screen::Open({});
    before_ = Scene::Active();
    scene_ = Scene::Load("dialogs");
    while (!scene_->IsLoaded()) StepFrames(1);
    scene_->MakeActive();
    StepFrames(2);
  }
  void TearDown() override {
    scene_->Unload();
    before_->MakeActive();
    StepFrames(1);
    EXPECT_EQ(Count(), 0u);
    VX::SingletonBehaviourBase::RemoveAllSingleton();
    StepFrames(2);  // the templates are destroyed one frame after their managers
  }
  static void Rest() {
    do StepFrames(1);
    while (VX_UI_PopupManager::IsBusy());
  }
  static Ref<Dialog> Front() { return VX_UI_PopupManager::FindForegroundPopup().As<Dialog>(); }
  // Presses a button of the front dialog, or of the scene when there is none, and waits until all dialogs rest.
  void Press(std::string_view name) {
    const Ref<Dialog> front = Front();
    const Ref<GameObject> from = front ? front->Object() : scene_->Roots()[0]->Child("View");
    from->GetBelow(name)->Get<Button>()->Clicked();
    Rest();
  }
  static void Back() { Input::Put({.kind = InputEvent::Back}); }
  static size_t Count() { return World::FindAll<Dialog>().size(); }
  std::string Told() const { return scene_->Roots()[0]->GetBelow("Told")->Get<Text>()->text; }
  Ref<Scene> scene_, before_;
};

TEST_F(Dialogs, TheBackKeyClosesOnlyTheFrontOne) {
  Press("Both");
  EXPECT_EQ(Count(), 1u);
  Press("Yes");
  EXPECT_EQ(Count(), 2u);
  Back();
  StepFrames(1);
  Back();  // ignored, because the dialog is still closing
  Rest();
  EXPECT_EQ(Count(), 1u);
  Press("Yes");
  EXPECT_EQ(Count(), 2u);
  Press("Yes");
  EXPECT_EQ(Count(), 0u);
  EXPECT_EQ(Told(), "想了兩次，體力恢復了。");
  Press("Question");
  Back();
  Rest();
  EXPECT_EQ(Count(), 0u);
  EXPECT_EQ(Told(), "什麼都沒有改變。");
}

TEST_F(Dialogs, TellWhatWasWritten) {
  Press("Name");
  Front()->Input()->text = "{0}<size=9>";
  Press("Yes");
  EXPECT_EQ(Told(), "「{0}<size=9>」");
}

// The colored sheets appear one after the other, and everything ends at the position that the document has.
TEST_F(Dialogs, RiseOnFiveSheets) {
  scene_->Roots()[0]->GetBelow("Notice")->Get<Button>()->Clicked();
  while (!Front()) StepFrames(1);
  const Ref<GameObject> window = Front()->Object()->Child("Window");
  StepFrames(8);
  EXPECT_LT(window->Child("Poppy")->localPosition.y, window->Child("Rose")->localPosition.y + 5);
  EXPECT_EQ(window->Child("Lagoon")->Get<Image>()->color.a, 0);
  StepFrames(20);
  EXPECT_EQ(window->localPosition.y, 20);
  EXPECT_EQ(window->Child("Lagoon")->localPosition.y, -25);
  EXPECT_EQ(window->Get<Group>()->alpha, 1);
}
}  // namespace
