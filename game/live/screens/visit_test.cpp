/*
 * Takes all units from a logged-in player, then opens a scene and checks that he is led on instead
 * of getting stuck.
 */
#include "game/data/session/player_data.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/played_game.h"

namespace Live {
namespace {
struct VisitTest : PlayedGame {};

TEST_F(VisitTest, APlayerWithoutATeamIsToldAndCanChooseOne) {
  ASSERT_TRUE(LogIn());
  Player().UnitList.clear();
  GameManager::Instance()->ChangeScene("Master");
  // He asked for Master but lands among the songs, where the popup is shown.
  EXPECT_TRUE(Comes("MusicSelectScene"));
  EXPECT_TRUE(VX::VX_UI_PopupManager::IsAnyShown());
}

TEST_F(VisitTest, APlayerWithoutATeamGetsThroughTheFirstEvolution) {
  ASSERT_TRUE(LogIn());
  Player().UnitList.clear();
  GameManager::Instance()->ChangeScene("TutorialEvolveScene");
  EXPECT_EQ(Go({{"TutorialEvolveScene", "Evolve"}, {"HomeScene"}}), "");
}
}  // namespace
}  // namespace Live
