#include "game/app/flow/widgets/common_header.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "game/app/flow/widgets/purse.h"
#include "game/data/master/tables/common.h"
#include "game/data/master/tables/items.h"
#include "game/data/session/player_data.h"
#include "testing/frames.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
TEST(CommonHeaderTest, FollowsThePlayer) {
  Screen::Open({});
  TestTables tables;
  tables.Put<MasterPlayerLevel>({{.PlayerLevel = 1, .RequireExp = 10},
                                 {.PlayerLevel = 2, .RequireExp = 2000, .TotalExp = 10},
                                 {.PlayerLevel = 3, .RequireExp = 5000, .TotalExp = 2010}});
  tables.Put<MasterCommon>({{"player_level_cap", "3"}});
  tables.Put<MasterTitle>({});
  PlayerData& player = Player();
  const Ref<GameObject> header = Copy(BuiltIn<GameObject>("widgets/header"));
  const auto text = [&](const char* name) { return header->GetBelow(name)->Get<Text>()->text; };
  const struct {
    int level, exp;
    float share;
    bool isHighest;
    const char* missing;
  } cases[] = {{1, 0, 0, false, "10"}, {2, 510, 0.25f, false, "1,500"}, {3, 9000, 1, true, ""}};
  for (const auto& [level, exp, share, isHighest, missing] : cases) {
    player.PlayerInfo.Level = level;
    player.PlayerInfo.Exp = exp;
    player.PlayerInfo.Money = exp;
    player.PlayerInfo.MaxStamina = player.PlayerInfo.Stamina = 40 + level;
    StepSeconds(1);
    EXPECT_EQ(header->GetBelow("Level")->Get<Stroke>()->end, share);
    EXPECT_EQ(header->GetBelow("Highest")->IsActive(), isHighest);
    if (!isHighest) EXPECT_NE(text("Missing").find(missing), std::string::npos) << text("Missing");
    EXPECT_EQ(header->GetBelow("Gold")->GetBelow("Number")->Get<Text>()->text, Format("{0:N0}", exp));
    EXPECT_EQ(header->GetBelow("Energy")->GetBelow("Number")->Get<Text>()->text, Format("{0}/{0}", 40 + level));
  }
  header->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
