#include "game/app/flow/popups/item_received_popup.h"

#include "engine/platform/screen.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/actions.h"
#include "testing/frames.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
TEST(ItemReceivedPopup, ShowsOnePlaceForEachKind) {
  Screen::Open({});
  TestTables tables;
  tables.PutAll();
  std::string heard;
  const auto open = [&](std::vector<ItemDataSimple> items, bool isQuestion) {
    heard.clear();
    const auto popup = VX::VX_UI_PopupManager::CreateOncePopup<ItemReceivedPopup>("dialogs/received");
    popup->Open(
        ItemReceiveMode::Present, items, [&] { heard += "yes"; },
        isQuestion ? [&] { heard += "no"; } : std::function<void()>());
    StepSeconds(0.5);
    return popup;
  };
  const ItemDataSimple coins{ItemType::Money, 1, 500}, card{ItemType::Card, 10101, 1}, other{ItemType::Card, 20101, 1};
  const auto several = open({card, coins, other, coins}, false);
  ASSERT_EQ(several->dataList.size(), 2u);
  EXPECT_EQ(several->dataList[0].itemCount, 1000);
  EXPECT_EQ(several->dataList[1].itemCount, 2);
  several->Object()->GetBelow("Ok")->Get<Button>()->Clicked();
  several->OnBackKey();
  StepSeconds(0.5);
  EXPECT_EQ(heard, "yes") << "only the first answer counts";
  EXPECT_FALSE(several);

  const auto one = open({card}, true);
  EXPECT_FALSE(one->Object()->GetBelow("Several")->IsActive());
  for (const char* button : {"Yes", "No"})
    EXPECT_NE(one->Object()->GetBelow(button)->GetBelow<Text>()->text, "") << button;
  one->OnBackKey();
  EXPECT_EQ(heard, "no");
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
