#include "game/data/services/live_web_view.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/http.h"

namespace Live {
REGISTER(LIVEWebView)

void LIVEWebView::OpenWebView(const std::string& url) { Device::OpenAddress(url); }
void LIVEWebView::OpenWebViewPost(const std::string& url,
                                  const std::vector<std::pair<std::string, std::string>>& postParam) {
  std::string address = url;
  for (const auto& [name, value] : postParam)
    address += (address.find('?') == address.npos ? "?" : "&") + Escaped(name) + "=" + Escaped(value);
  Device::OpenAddress(address);
}

std::function<void(const std::string&)> WebMessageEventManager::ChangeScene;

void WebMessageEventManager::CheckMessage(const WebMessage& message) {
  static constexpr std::string_view scenes[] = {"HomeScene",      "MusicSelectScene",      "GachaTopScene",
                                                "ExchangesScene", "EventMarathonTopScene", "InformationOpenScene"};
  if (message.path == "popup") return;
  if (message.path != "transition")
    return LogError("[GetProcessTaskByMessageData] Path undefined... / rawMessage:{0}", message.rawMessage);
  const auto scene = message.arguments.find("scenename");
  if (scene == message.arguments.end() || std::ranges::find(scenes, scene->second) == std::end(scenes))
    return LogError("a page asks for a scene that it may not open: {0}", message.rawMessage);
  if (ChangeScene) ChangeScene(scene->second);
}
}  // namespace Live
