#include "game/data/player/player_data_utility.h"
#include "game/data/session/login_answers.h"
#include "testing/actions.h"
#include "testing/folder.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
TEST(PlayerDataActions, TellWhatThePlayerHas) {
  const TestFolder folder;
  PlayerData& player = Player();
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

TEST(LoginActions, TellTheGiftsOfTodayAndTomorrow) {
  TestTables tables;
  tables.PutAll();
  LoginBonusData& bonuses = Session<LoginBonusData>();
  const auto today = [&](LoginBonusType type, int day) {
    bonuses.waiting[type] = {{.LoginBonusId = 101, .LoginBonusGroup = 1, .DayCount = day}};
    return OneAction("LIVE_DataManager_LoginBonusData_GetData", Format(R"("type": "{0}")", NameOf(type)),
                     {"bgId", "iconFileIdList", "notifyString", "nextNotifyString", "spanText"});
  };
  const OneAction daily = today(LoginBonusType::Daily, 1);
  EXPECT_EQ(daily.Get<int>("bgId"), 1);
  const size_t days = daily.Get<std::vector<int>>("iconFileIdList").size();
  EXPECT_EQ(daily.Get<std::string>("notifyString").find("<color=#4797ff>"), 0u);
  EXPECT_NE(daily.Get<std::string>("notifyString"), daily.Get<std::string>("nextNotifyString"));
  EXPECT_EQ(daily.Get<std::string>("spanText"), "");
  EXPECT_EQ(today(LoginBonusType::Daily, int(days)).Get<std::string>("nextNotifyString"), "");
  const OneAction festival = today(LoginBonusType::Event, 1);
  EXPECT_EQ(festival.Get<int>("bgId"), 101);
  EXPECT_EQ(festival.Get<std::string>("spanText"), "1/10 12:00～1/24 21:00");
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
