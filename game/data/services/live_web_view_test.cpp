#include "game/data/services/live_web_view.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/assets.h"
#include "engine/button.h"
#include "testing/canvas.h"
#include "testing/local_server.h"

namespace Live {
namespace {
TEST(WebMessages, OnlySetOffWhatIsOnTheList) {
  std::string opened;
  WebMessageEventManager::ChangeScene = [&](const std::string& scene) { opened += scene + " "; };
  const int errors = LoggedErrors();
  WebMessageEventManager::CheckMessage({"", "transition", {{"scenename", "GachaTopScene"}}});
  WebMessageEventManager::CheckMessage({"", "transition", {{"scenename", "InfomationOpenScene"}}});
  WebMessageEventManager::CheckMessage({"", "popup", {}});
  EXPECT_EQ(LoggedErrors(), errors);
  WebMessageEventManager::CheckMessage({"", "transition", {{"scenename", "DanceScene"}}});
  WebMessageEventManager::CheckMessage({"", "transition", {}});
  WebMessageEventManager::CheckMessage({"", "buy", {{"scenename", "GachaTopScene"}}});
  EXPECT_EQ(LoggedErrors(), errors + 3);
  EXPECT_EQ(opened, "GachaTopScene InfomationOpenScene ");
  WebMessageEventManager::ChangeScene = nullptr;
}

TEST(WebPages, AreReadWithoutTheirScripts) {
  using enum PageBlock::Kind;
  const std::vector<PageBlock> expected{
      {.kind = Heading, .text = "A & <b>"},
      {.text = "one\ntwo"},
      {.kind = Item, .text = "three"},
      {.kind = Picture, .picture = "a.png"},
      {.text = "go", .link = "game:transition?scenename=HomeScene"},
      {.kind = Fold, .text = "Why?", .id = "7", .inside = {{.text = "So."}, {.kind = Item, .text = "And so."}}},
      {.kind = Row, .text = "Name", .picture = "idol:1", .note = "note", .value = "12%"},
      {.kind = Share, .mark = "UR", .value = "3%", .share = 0.5f},
      {.kind = Figure, .text = "Name", .picture = "b.png", .mark = "SR", .words = "words"},
      {.kind = Input, .text = "Code", .mark = "code"},
      {.kind = Submit, .text = "Send", .link = "/to"}};
  EXPECT_EQ(ReadPage("<title>x</title><h1>A &amp; &lt;b&gt;</h1><script>alert('<p>no</p>')</script>\n<p>one<br>two</p>"
                     "<ul><li>three</li></ul><img src=\"a.png\">"
                     "<p><a href=\"game:transition?scenename=HomeScene\">go</a></p>"
                     "<details id=\"7\"><summary>Why?</summary><p>So.</p><li>And so.</li></details>"
                     "<tr><img src=\"idol:1\">Name <small>note</small> <b>12%</b></tr>"
                     "<tr><th>UR</th><meter value=\"0.5\"></meter><b>3%</b></tr>"
                     "<figure><img src=\"b.png\"><th>SR</th>Name<p>words</p></figure>"
                     "<form action=\"/to\"><input name=\"code\" placeholder=\"Code\"><button>Send</button></form><p"),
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

struct WebView : CanvasFixture {
  WebView() {
    const auto page = [this](const httplib::Request& request, httplib::Response& response) {
      if (request.body == "id=7&code=a%26b") isSent = true;
      if (fails) response.status = 500;
      else
        response.set_content(
            "<h1>Title</h1><details><summary>Why?</summary><p>So.</p></details><form action=\"/next\">"
            "<input name=\"id\" value=\"7\"><input name=\"code\" placeholder=\"Code\">"
            "<button>Send</button></form>",
            "text/html");
    };
    server.Get(".*", page).Post(".*", page);
    server.Start();
    setenv("GOSEN_SERVER", server.At("/").c_str(), 1);  // read once in a process
    view = Copy(BuiltIn<LIVEWebView>("widgets/web-page"), canvas);
  }
  Ref<GameObject> Find(const char* name) { return view->area->Object()->GetBelow(name); }

  Server server;
  std::atomic<bool> fails = false, isSent = false;
  Ref<LIVEWebView> view;
};

TEST_F(WebView, ShowsPagesAndSendsTheirForms) {
  fails = true;
  view->OpenWebView(server.At("/page"));
  EXPECT_TRUE(view->loading->IsActive());
  ASSERT_TRUE(StepUntil([&] { return view->failed->IsActive(); }));
  EXPECT_FALSE(view->loading->IsActive());
  fails = false;
  view->retry->Clicked();
  EXPECT_FALSE(view->failed->IsActive());
  ASSERT_TRUE(StepUntil([&] { return bool(Find("Fold(Clone)")); }));

  const Ref<GameObject> fold = Find("Fold(Clone)"), inside = fold->Child("Inside");
  const float folded = fold->Area().size.y;
  EXPECT_FALSE(inside->IsActive());
  fold->GetBelow<Toggle>()->OnClick({});
  EXPECT_TRUE(inside->IsActive());
  EXPECT_GT(fold->Area().size.y, folded + 20);

  Find("Field")->Get<InputField>()->text = "a&b";
  Find("Submit(Clone)")->GetBelow<Button>()->Clicked();
  ASSERT_TRUE(StepUntil([&] { return isSent.load(); }));
  view->CloseWebView();
  StepFrames(2);
  EXPECT_FALSE(Find("Fold(Clone)"));
}
}  // namespace
}  // namespace Live
