// The first look at a page, on a device that has only what the start downloads.
#include "testing/late_downloads.h"
#include "testing/played_game.h"

namespace Live {
namespace {
struct FirstVisit : PlayedGame {};
TEST_F(FirstVisit, NeedsNoFurtherFile) {
  ASSERT_TRUE(LogIn());
  ASSERT_TRUE(Until(DownloadFirst()));
  VX::VX_ResourceManager::Instance()->isAllThere = true;
  LateDownloads late;
  for (const char* scene : {"HomeScene", "StoryScene", "MainStoryScene", "ProfileScene", "MemberListScene"}) {
    GameManager::Instance()->ChangeScene(scene);
    EXPECT_TRUE(Comes(scene));
    Until([end = Now.time + 5] { return Now.time > end; });
    EXPECT_EQ(late.Take(), "") << scene;
  }
}
}  // namespace
}  // namespace Live
