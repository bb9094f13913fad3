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
#include "game/framework/words.h"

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

// The page fills the rectangle of this object and scrolls in it.
class LIVEWebView final : public Component {
  FIELDS_OF(LIVEWebView, Component, close)

 public:
  Ref<Button> close;  // an optional button that closes the page
  Event<const WebMessage&> onMessageEvent;

  void OpenWebView(const std::string& url);
  void OpenWebViewPost(const std::string& url, const std::vector<std::pair<std::string, std::string>>& postParam);
  void CloseWebView();
  void CheckMessages() { onMessageEvent.Add(this, &LIVEWebView::Check); }  // passes them to WebMessageEventManager

  void Awake() override;
  void OnDestroy() override { CloseWebView(); }

 private:
  void Load(HttpRequest request);
  void Show(const std::string& html);
  void LoadPicture(const Ref<Image>& image, const std::string& address);
  void Follow(const std::string& link);
  void Check(const WebMessage& message) { WebMessageEventManager::CheckMessage(message); }

  std::string address_;
  Ref<HttpCall> call_;
  Ref<GameObject> page_;
  std::vector<Ref<Bundle>> pictures_;  // of the page
};
}  // namespace Live
