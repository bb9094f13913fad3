#include "game/data/session/player_data.h"
#include "game/ui/popup/popup_manager.h"
#include "testing/played_game.h"

namespace Live {
namespace {
struct VisitTest : PlayedGame {};

TEST_F(VisitTest, APlayerWithoutATeamIsToldAndCanChooseOne) {
  ASSERT_TRUE(LogIn());
  DataManager::Instance()->PlayerData.UnitList.clear();
  GameManager::Instance()->ChangeScene("Master");
  EXPECT_TRUE(Comes("MusicSelectScene"));
  EXPECT_TRUE(VX::VX_UI_PopupManager::IsAnyShown());
}
}  // namespace
}  // namespace Live
