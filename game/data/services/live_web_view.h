// Pages on the web. Where the game runs now, they open in the browser of the system, beside the game.
#pragma once

#include <functional>
#include <map>

#include "engine/event.h"
#include "engine/object.h"
#include "game/framework/words.h"

namespace Live {
// What a page says to the game. It may come from anywhere, so all that it can set off is on a list.
struct WebMessage {
  std::string rawMessage, path;
  std::map<std::string, std::string> arguments;
};
namespace WebMessageEventManager {
// "transition" goes to the scene that "scenename" names, if that is one of those that pages may open.
void CheckMessage(const WebMessage& message);
// Whoever leads the scenes installs himself here.
extern std::function<void(const std::string& sceneName)> ChangeScene;
}  // namespace WebMessageEventManager

class LIVEWebView final : public Component {
  FIELDS_OF(LIVEWebView, Component)

 public:
  void OpenWebView(const std::string& url);
  // With values for the page. A browser takes them from outside only as a part of the address.
  void OpenWebViewPost(const std::string& url, const std::vector<std::pair<std::string, std::string>>& postParam);
  void CloseWebView() {}                    // the player closes his browser himself
  Event<const WebMessage&> onMessageEvent;  // pages in a browser say nothing
};
}  // namespace Live
