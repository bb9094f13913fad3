#include "game/data/services/crash_report_manager.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/world.h"
#include "game/resources/live_file_utility.h"
#include "testing/folder.h"

namespace Live {
namespace {
struct Crashes : testing::Test {
  TestFolder folder;
  const std::string reports = LIVE_FileUtility::LivePersistentDataPath() + "/crashes";

  // What another process would leave that ends here.
  template <class Work> void Die(Work work) {
    EXPECT_EXIT(
        {
          const auto manager = CrashReportManager::Instance();
          work(*manager);
          _exit(3);
        },
        testing::ExitedWithCode(3), "");
    CrashReportManager::Instance();
    CrashReportManager::RemoveInstance();
    World::Step();
  }
};

TEST_F(Crashes, LeaveAReport) {
  Die([](CrashReportManager& manager) {
    manager.SetUserId("12");
    LogError("the last {0}", "words");
  });
  ASSERT_EQ(Files::List(reports).size(), 1u);
  const std::string text = Files::Read(Files::List(reports)[0]).value();
  EXPECT_NE(text.find("Build: Gosen Parade"), text.npos) << text;
  EXPECT_NE(text.find("UserId: 12\nthe last words\n"), text.npos) << text;
}
TEST_F(Crashes, DoNotHappenInTheBackground) {
  Die([](CrashReportManager& manager) { manager.OnApplicationPause(true); });
  EXPECT_TRUE(Files::List(reports).empty());
}
}  // namespace
}  // namespace Live
