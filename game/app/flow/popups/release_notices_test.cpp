#include "game/app/flow/popups/release_notices.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/frames.h"

namespace Live {
namespace {
using Mode = CommonReleasePopup::OptionMode;

TEST(ReleaseNotices, ShowOneThingLargeAndSeveralAsAList) {
  Screen::Open({});
  const struct {
    std::vector<ReleasePopupData> news;
    Mode mode;
    bool isSingle, isMulti;
  } cases[] = {{{{"a"}}, Mode::Auto, true, false},
               {{{"a"}}, Mode::MultiOnly, false, true},
               {{{"a"}, {"b"}}, Mode::Auto, false, true},
               {{}, Mode::Auto, false, false}};
  for (const auto& [news, mode, isSingle, isMulti] : cases) {
    const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<CommonReleasePopup>("dialogs/new-member");
    ASSERT_TRUE(popup);
    popup->Open(news, mode);
    for (int i = 0; i < 20; ++i) World::Step();
    EXPECT_EQ(popup->Object()->GetBelow("Single")->IsActiveInHierarchy(), isSingle);
    EXPECT_EQ(popup->Object()->GetBelow("Multi")->IsActiveInHierarchy(), isMulti);
    popup->Object()->GetBelow("Yes")->Get<Button>()->Clicked();
    for (int i = 0; i < 20; ++i) World::Step();
    EXPECT_FALSE(popup);
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}

class SongNotice : public ReleasePopupProcess {
  FIELDS_OF(SongNotice, ReleasePopupProcess)

 public:
  std::vector<ReleasePopupData> news{{"a song"}};
  std::vector<ReleasePopupData> TakeNews() override { return std::exchange(news, {}); }
};
REGISTER(SongNotice)

TEST(ReleaseNotices, TellOnceAndWaitForThePlayer) {
  Screen::Open({});
  const Ref<SongNotice> notice = GameObject::Make("Notice")->Add<SongNotice>();
  notice->popup.assetKey = "dialogs/release";
  for (const bool isDue : {true, false}) {
    bool isOver = false;
    notice->StartTask(notice->Execute([&](auto) { isOver = true; }));
    const auto popup = [] { return VX::VX_UI_PopupManager::FindForegroundPopup(); };
    EXPECT_TRUE(StepUntil([&] { return isOver || popup(); }));
    EXPECT_EQ(isOver, !isDue);
    if (popup()) popup()->OnBackKey();
    EXPECT_TRUE(StepUntil([&] { return isOver; }));
  }
  notice->Object()->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}

TEST(ReleaseNotices, DoNotHoldUpTheHomeScreen) {
  const Ref<Scene> home = Scene::Load("HomeScene");
  while (!home->IsLoaded()) World::Step();
  World::Step();
  const auto manager = home->Roots()[0]->GetBelow<PopupSequenceManager>();
  ASSERT_TRUE(manager);
  bool isOver = false;
  manager->StartTask([&]() -> Task {
    co_await manager->Execute();
    isOver = true;
  });
  for (int i = 0; i < 5; ++i) World::Step();
  EXPECT_TRUE(isOver);
  home->Unload();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
