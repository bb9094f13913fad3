#include "game/app/flow/widgets/team_selecter.h"

#include <gtest/gtest.h>

#include "engine/platform/screen.h"
#include "game/data/master/tables/characters.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/frames.h"
#include "testing/master_tables.h"

namespace Live {
namespace {
TEST(TeamSelecterTest, StepsRoundAndAsksInAPopup) {
  Screen::Open({});
  TestTables tables;
  tables.Put<MasterTeam>({{.TeamId = 4}, {.TeamId = 7}});
  const Ref<TeamSelecter> teams = Copy(BuiltIn<TeamSelecter>("widgets/team-selecter"));
  World::Step();
  std::vector<int> heard;
  teams->onChanged.Add(teams, [&](int team) { heard.push_back(team); });
  EXPECT_EQ(teams->currentData(), 0);
  for (const char* button : {"Back", "Next", "Next"}) teams->Object()->GetBelow(button)->Get<Button>()->Clicked();
  EXPECT_EQ(heard, (std::vector{7, 0, 4}));

  for (const char* answer : {"No", "Yes"}) {
    teams->Object()->GetBelow("Choose")->Get<Button>()->Clicked();
    StepSeconds(0.5);
    const auto popup = VX::VX_UI_PopupManager::FindForegroundPopup();
    ASSERT_TRUE(popup);
    const auto rows = popup->Object()->GetAllBelow<Toggle>();
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_TRUE(rows[1]->IsOn());
    rows[2]->SetOn(true);
    popup->Object()->GetBelow(answer)->Get<Button>()->Clicked();
    StepSeconds(0.5);
    EXPECT_FALSE(popup);
    EXPECT_EQ(teams->currentData(), answer == std::string("Yes") ? 7 : 4);
  }
  teams->FilterTeams([](const MasterTeam& team) { return team.TeamId == 4; });
  EXPECT_EQ(teams->dataList(), (std::vector{0, 4}));
  teams->Object()->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}

TEST(TeamSelecterTest, APopupThatIsKeptOpensWithNewRowsEachTime) {
  Screen::Open({});
  const Ref<MemberTeamFilterPopup> popup = Copy(BuiltIn<MemberTeamFilterPopup>("dialogs/member-filter"));
  World::Step();
  std::vector<float> heights;
  for (const size_t rows : {3, 2, 3}) {
    popup->Open(std::vector<std::pair<int, std::string>>(rows, {1, "team"}), 1, nullptr);
    StepSeconds(0.5);
    EXPECT_EQ(popup->Object()->GetAllBelow<Toggle>().size(), rows);
    heights.push_back(popup->Object()->Child("Window")->size.y);
    popup->Close();
    StepSeconds(0.5);
  }
  EXPECT_LT(heights[1], heights[0]);
  EXPECT_EQ(heights[2], heights[0]);
  popup->Object()->Destroy();
  VX::SingletonBehaviourBase::RemoveAllSingleton();
  World::Step();
}
}  // namespace
}  // namespace Live
