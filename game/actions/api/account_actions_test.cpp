#include "game/framework/singleton.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
TEST(AccountActions, MakeTheIdOfTheDeviceOnce) {
  const TestFolder folder;
  const auto state = [] {
    const std::string available = "isAvailableEvent", unavailable = "isUnavailableEvent";
    return OneAction("LIVE_DataManager_GetDataTransferDataCheck", "", {}, {available, unavailable}).State();
  };
  EXPECT_EQ(state(), "isUnavailableEvent");
  std::string first;
  for (int i = 0; i < 2; ++i) {
    const OneAction move("LIVE_DataManager_GetDataTransferData", "", {"url", "uuid"});
    if (!i) first = move.Get<std::string>("uuid");
    EXPECT_EQ(move.Get<std::string>("uuid"), first);
    EXPECT_TRUE(move.Get<std::string>("url").ends_with("&lang=en"));
  }
  EXPECT_EQ(first.size(), 36u);
  EXPECT_EQ(state(), "isAvailableEvent");
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
