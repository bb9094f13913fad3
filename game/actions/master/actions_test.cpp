/*
 * Tests actions that read master data, against the packed tables which the fixture loads before
 * each test. OneAction runs an action with the inputs given as JSON and keeps the variables named
 * in its list, and the events if there are some, for reading afterwards. Many expected values are
 * computed from the same tables, so they follow when the data changes; a few, such as the id of a
 * material, are fixed.
 */
#include "testing/actions.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/cards.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
// With the tables of this game, as they were packed.
struct MasterActions : testing::Test {
  void SetUp() override { tables.PutAll(); }
  TestTables tables;
};

TEST_F(MasterActions, TellHowFarACardIs) {
  // The 1 is the rarity that the action below gets as "N".
  const int second = MasterCardExpUtility::GetExp(1, 2), third = MasterCardExpUtility::GetExp(1, 3);
  const int last = MasterCardBaseUtility::FindMaxLevel(1), most = MasterCardExpUtility::GetExp(1, last);
  // The cases are the exact start of level 2, one point before level 3, the start of the last
  // level and far beyond it. If the step from 2 to 3 were 100 points, the second would need 1 more
  // and show 0.99. From the last level on, nothing is needed and the gauge is full.
  const struct {
    int exp, level, need;
    float gauge;
  } cases[] = {{second, 2, third - second, 0},
               {third - 1, 2, 1, 1 - 1.0f / float(third - second)},
               {most, last, 0, 1},
               {most * 2, last, 0, 1}};
  for (const auto& [exp, level, need, gauge] : cases) {
    const OneAction read("LIVE_MasterCardExp_GetLevel", Format(R"("rarity": "N", "exp": {0})", exp),
                         {"level", "nextNeedExp", "isMaxLevel", "expGaugePercent"});
    EXPECT_EQ(read.Get<int>("level"), level) << exp;
    EXPECT_EQ(read.Get<int>("nextNeedExp"), need) << exp;
    EXPECT_EQ(read.Get<bool>("isMaxLevel"), level == last) << exp;
    EXPECT_FLOAT_EQ(read.Get<float>("expGaugePercent"), gauge) << exp;
  }
}

TEST_F(MasterActions, ListCards) {
  // Each call also checks that the count agrees with the length of the list.
  const auto count = [](const std::string& action, const std::string& with) {
    const OneAction list(action, with, {"cardIdList", "count"});
    EXPECT_EQ(list.Get<std::vector<int>>("cardIdList").size(), size_t(list.Get<int>("count")));
    return list.Get<int>("count");
  };
  const int all = int(MasterDataDatabase::FetchAll<MasterCard>().size());
  const int hers = int(MasterDataDatabase::FetchAll<&MasterCard::CharacterId>(3).size());
  EXPECT_EQ(count("LIVE_MasterCard_GetCardIdList", ""), all);
  EXPECT_EQ(count("LIVE_MasterCard_GetCardIdList", R"("CharacterId": 3)"), hers);
  // 255 has the lowest eight bits set and so excludes no rarity, which gives the same cards as
  // without the filter. With 0 no rarity is wanted, and the list is empty.
  EXPECT_EQ(count("LIVE_MasterCard_GetCardIdListOption", R"("CharacterId": 3, "rarity": 255)"), hers);
  EXPECT_EQ(count("LIVE_MasterCard_GetCardIdListOption", R"("rarity": 0)"), 0);
  EXPECT_EQ(count("LIVE_MasterCard_GetCardIdListOption", R"("rarity": "SR")"),
            int(MasterDataDatabase::FetchAll<&MasterCard::CardRarity>(int(RarityType::SR)).size()));
}

TEST_F(MasterActions, TellWhatEvolvingTakes) {
  // Only the first pair names its type, from which that of the list follows. `kinds` tells whether
  // 6000202 is expected as the second material.
  for (const auto& [rarity, kinds] : {std::pair("R", true), {"RPlus", false}}) {
    const OneAction read("LIVE_MasterEvolveTable_GetData", Format(R"("rarity": "{0}", "attribute": "Cool")", rarity),
                         {"nameList", "countList", "idList", "count"});
    const auto ids = read.Get<std::vector<int>>("idList");
    EXPECT_EQ(ids.size() > 1 && ids[1] == 6000202, kinds);
    EXPECT_EQ(read.Get<std::vector<std::string>>("nameList").size(), ids.size());
    // The same for both rarities, because it counts the places and not the materials found.
    EXPECT_EQ(read.Get<int>("count"), 4);
  }
}

// An action with an event for failure ends in the state named after it. One without ends in
// "Done", and joining the title to the state shows in one comparison that it stayed empty.
TEST_F(MasterActions, SendTheirEventWithoutARow) {
  EXPECT_EQ(
      OneAction("LIVE_MasterTeam_GetDataByTeamId", R"("TeamId": 999)", {"TeamNameFull"}, {"failureEvent"}).State(),
      "failureEvent");
  const OneAction none("LIVE_MasterEventStory_GetDataByCategory", R"("eventId": 999, "unlockCondition": "Epilogue")",
                       {"eventStoryId", "title"});
  EXPECT_EQ(none.State() + none.Get<std::string>("title"), "Done");
}
}  // namespace
}  // namespace Live
