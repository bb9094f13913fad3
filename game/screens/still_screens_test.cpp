// Screens only draw what changes, and always show what they would show if they were drawn as a whole.
#include "testing/played_game.h"
#include "testing/still_picture.h"

namespace Live {
namespace {
struct StillScreensTest : PlayedGame {};

TEST_F(StillScreensTest, ShowWhatTheyWouldDraw) {
  ASSERT_TRUE(LogIn());
  const OnlyChanges onlyChanges;
  const int usual = Quality();
  SetQuality(1);  // which slow machines have
  for (const char* scene : {"CardListScene", "HelpScene", "MissionScene", "FriendsScene", "MusicSelectScene",
                            "StoryScene", "MainStoryScene", "ProfileScene", "HomeScene"}) {
    GameManager::Instance()->ChangeScene(scene);
    ASSERT_TRUE(Comes(scene));
    int resting = 0;
    for (int i = 0; i < 90; ++i) {
      bool isRight = true;
      const auto look = [&]() -> Task {  // after the drawing, because what appears in a frame is seen in the next one
        co_await EndOfFrame();
        isRight = IsPictureRight();
      };
      if (i % 5 == 1) GameManager::Instance()->StartTask(look);
      World::Step(Now.real + Now.delta, true);
      EXPECT_TRUE(isRight) << scene << ", frame " << i;
      resting += !StillPicture::IsNew();
    }
    if (scene == std::string_view("CardListScene")) EXPECT_GT(resting, 20) << scene;
  }
  SetQuality(usual);
}
}  // namespace
}  // namespace Live
