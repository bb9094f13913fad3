// Shows the pages of the game's server inside the game. They come only from the configured server; all other addresses
// open in the browser of the system.
//
//   webView_->OpenWebView(NetworkSetting::HelpUrl());
#pragma once

#include <functional>
#include <map>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/event.h"
#include "engine/http.h"
#include "game/data/services/web_page.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// A message from a page to the game: a link like "game:transition?scenename=GachaTopScene".
struct WebMessage {
  std::string rawMessage, path;
  std::map<std::string, std::string> arguments;
};
namespace WebMessageEventManager {
// "transition" changes to the scene that "scenename" names, if pages may open it.
void CheckMessage(const WebMessage& message);
extern std::function<void(const std::string& sceneName)> ChangeScene;  // set by the program
}  // namespace WebMessageEventManager

// widgets/web-page is such a view with all its parts. Its samples are objects with the names of PageBlock's kinds, and
// every block of a page is a copy of one. Parts of a block, like "Note", are the children with that name.
class LIVEWebView final : public Component {
  FIELDS_OF(LIVEWebView, Component, title, area, samples, loading, failed, retry, close)

 public:
  Ref<Text> title;  // shows the first heading of the page; none: the heading stays in the page
  Ref<ScrollArea> area;
  Ref<GameObject> samples;
  Ref<GameObject> loading, failed;  // visible until the page is there, and when it could not be loaded
  Ref<Button> retry;
  Ref<Button> close;  // an optional button that closes the page
  Event<const WebMessage&> onMessageEvent;
  Event<> Shown;  // a page is there

  void OpenWebView(const std::string& url);
  void OpenWebViewPost(const std::string& url, const std::vector<std::pair<std::string, std::string>>& postParam);
  void CloseWebView();
  void CheckMessages() { onMessageEvent.Add(this, &LIVEWebView::Check); }  // passes them to WebMessageEventManager

  void Awake() override;
  void OnDestroy() override { CloseWebView(); }

 private:
  void Load(HttpRequest request);
  Task DrawLines();
  void Show(const std::string& html);
  void Add(const PageBlock& block, const Ref<GameObject>& to);
  void LoadPicture(const Ref<VX::VX_ImageCustom>& image, const std::string& source);
  void Follow(const std::string& link);
  void Submit(const std::string& link);
  void Check(const WebMessage& message) { WebMessageEventManager::CheckMessage(message); }

  HttpRequest request_;  // of the page that is open; its address is empty when none is
  Ref<HttpCall> call_;
  TaskHandle lines_;
  std::vector<BundleUse> pictures_;  // of the page
  struct Entry {                     // of its form
    std::string name, value;
    Ref<InputField> field;  // none: the value is fixed
  };
  std::vector<Entry> form_;
};
}  // namespace Live
