// Screens at rest are not drawn again, and show what they would show if they were.
#include "testing/played_game.h"
#include "testing/still_picture.h"

namespace Live {
namespace {
struct StillScreensTest : PlayedGame {};

TEST_F(StillScreensTest, ShowWhatTheyWouldDraw) {
  ASSERT_TRUE(LogIn());
  for (const char* scene : {"CardListScene", "HelpScene", "MissionScene", "FriendsScene", "MusicSelectScene"}) {
    GameManager::Instance()->ChangeScene(scene);
    ASSERT_TRUE(Comes(scene));
    int resting = 0;
    for (int i = 0; i < 90; ++i) {
      World::Step(Now.real + Now.delta, true);
      if (StillPicture::IsNew()) continue;
      ++resting;
      if (resting % 10 == 1) EXPECT_TRUE(IsPictureRight()) << scene << ", frame " << i;
    }
    if (scene == std::string_view("CardListScene")) EXPECT_GT(resting, 20) << scene;
  }
}
}  // namespace
}  // namespace Live
