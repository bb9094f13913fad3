#include "game/data/services/live_web_view.h"

#include <gtest/gtest.h>

#include "game/data/services/web_page.h"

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

TEST(WebPages, AreReadWithoutTheirScripts) {
  using enum PageBlock::Kind;
  const std::vector<PageBlock> expected{{Heading, "A & <b>", ""},
                                        {Paragraph, "one\ntwo", ""},
                                        {Item, "three", ""},
                                        {Picture, "a.png", ""},
                                        {Paragraph, "go", "game:transition?scenename=HomeScene"}};
  EXPECT_EQ(ReadPage("<title>x</title><h1>A &amp; &lt;b&gt;</h1><script>alert('<p>no</p>')</script>\n<p>one<br>two</p>"
                     "<ul><li>three</li></ul><img src=\"a.png\">"
                     "<p><a href=\"game:transition?scenename=HomeScene\">go</a></p><p"),
            expected);
  const std::string page = "http://host:1/help/tw/index.html?x=a/b";
  const std::tuple<std::string, std::string> links[] = {{"b.html", "http://host:1/help/tw/b.html"},
                                                        {"/b.html", "http://host:1/b.html"},
                                                        {"http://host:1/c", "http://host:1/c"},
                                                        {"http://host:12/c", ""},
                                                        {"//other/c", ""},
                                                        {"file:///etc/passwd", ""}};
  for (const auto& [link, address] : links) EXPECT_EQ(AddressOfLink(page, link), address) << link;
}
}  // namespace
}  // namespace Live
