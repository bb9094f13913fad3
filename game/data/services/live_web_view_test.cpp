#include "game/data/services/live_web_view.h"

#include <gtest/gtest.h>

namespace Live {
namespace {
TEST(WebMessages, OnlySetOffWhatIsOnTheList) {
  std::string opened;
  WebMessageEventManager::ChangeScene = [&](const std::string& scene) { opened += scene + " "; };
  const int errors = LoggedErrors();
  WebMessageEventManager::CheckMessage({"", "transition", {{"scenename", "GachaTopScene"}}});
  WebMessageEventManager::CheckMessage({"", "popup", {}});
  EXPECT_EQ(LoggedErrors(), errors);
  WebMessageEventManager::CheckMessage({"", "transition", {{"scenename", "DanceScene"}}});
  WebMessageEventManager::CheckMessage({"", "transition", {}});
  WebMessageEventManager::CheckMessage({"", "buy", {{"scenename", "GachaTopScene"}}});
  EXPECT_EQ(LoggedErrors(), errors + 3);
  EXPECT_EQ(opened, "GachaTopScene ");
  WebMessageEventManager::ChangeScene = nullptr;
}
}  // namespace
}  // namespace Live
