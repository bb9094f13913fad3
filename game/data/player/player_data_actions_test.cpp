#include "game/data/player/player_data_utility.h"
#include "testing/actions.h"
#include "testing/folder.h"

namespace Live {
namespace {
TEST(PlayerDataActions, TellWhatThePlayerHas) {
  const TestFolder folder;
  PlayerData& player = PlayerDataUtility::Player();
  player.UnitList = {{.UnitNo = 1}, {.UnitNo = 7, .Name = "Five", .MainCardNoList = {3, 0, 5}}};
  player.CardList = {{.CardNo = 3, .CardId = 10101, .Level = 12}, {.CardNo = 5, .CardId = 10201}};
  player.GachaScheduleList = {{.GachaId = 42, .Priority = 6}};

  const OneAction unit("LIVE_GameManager_PlayerData_GetUnitData", R"("Index": 1)",
                       {"UnitNo", "Name", "MainCardNoList"});
  EXPECT_EQ(unit.Get<int>("UnitNo"), 7);
  EXPECT_EQ(unit.Get<std::string>("Name"), "Five");
  EXPECT_EQ(unit.Get<std::vector<int>>("MainCardNoList"), (std::vector{3, 0, 5}));
  const OneAction card("LIVE_GameManager_PlayerData_GetCardData", R"("CardNo": 3)", {"CardId", "Level"});
  EXPECT_EQ(card.Get<int>("CardId"), 10101);
  EXPECT_EQ(card.Get<int>("Level"), 12);
  const OneAction gacha("LIVE_GameManager_PlayerData_GetGachaScheduleData", R"("GachaId": "42")", {"Priority"});
  EXPECT_EQ(gacha.Get<int>("Priority"), 6);
  for (const char* index : {"2", "-1"}) {
    const OneAction none("LIVE_GameManager_PlayerData_GetUnitData", Format(R"("Index": {0})", index), {"UnitNo"});
    EXPECT_EQ(none.State(), "Done") << "a machine goes on without the unit";
    EXPECT_EQ(none.Get<int>("UnitNo"), 0);
  }
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
