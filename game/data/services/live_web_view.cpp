#include "game/data/services/live_web_view.h"

#include <algorithm>

#include "engine/cipher.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/machine.h"
#include "game/data/services/web_page.h"
#include "game/data/texts/message_manager.h"
#include "game/framework/settings.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(LIVEWebView)

static constexpr std::string_view messageScheme = "game:";
static constexpr size_t mostBytes = 1 << 20;

// "game:transition?scenename=HomeScene&x=1"
static WebMessage MessageOf(const std::string& link) {
  WebMessage message{.rawMessage = link};
  std::string_view rest = std::string_view(link).substr(messageScheme.size());
  const size_t end = rest.find('?');
  message.path = rest.substr(0, end);
  rest = end == rest.npos ? "" : rest.substr(end + 1);
  while (!rest.empty()) {
    const std::string_view pair = rest.substr(0, rest.find('&'));
    rest.remove_prefix(std::min(rest.size(), pair.size() + 1));
    if (const size_t equals = pair.find('='); equals != pair.npos)
      message.arguments[std::string(pair.substr(0, equals))] = pair.substr(equals + 1);
  }
  return message;
}

void LIVEWebView::Awake() {
  if (close) close->Clicked.Add(this, &LIVEWebView::CloseWebView);
}
void LIVEWebView::OpenWebView(const std::string& url) { Load({.address = url}); }
void LIVEWebView::OpenWebViewPost(const std::string& url,
                                  const std::vector<std::pair<std::string, std::string>>& postParam) {
  std::string body;
  for (const auto& [name, value] : postParam) body += (body.empty() ? "" : "&") + Escaped(name) + "=" + Escaped(value);
  Load({.address = url, .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}, .body = body});
}
void LIVEWebView::CloseWebView() {
  if (call_) call_->Abort();
  call_ = nullptr;
  address_.clear();
  if (page_) page_->Destroy();
  for (const Ref<Bundle>& picture : std::exchange(pictures_, {}))
    if (picture) picture->Close();
}

void LIVEWebView::Load(HttpRequest request) {
  CloseWebView();
  if (!request.address.starts_with(VX::Settings::Get().server)) return Device::OpenAddress(request.address);
  address_ = request.address;
  call_ = HttpCall::Send(request, this, [this, address = request.address](HttpAnswer answer) {
    if (address != address_) return;  // closed, or another page was opened
    if (answer.status == 200 && answer.body.size() <= mostBytes) return Show(answer.body);
    LogError("the page {0} cannot be shown: status {1}", address.substr(0, address.find('?')), answer.status);
    const auto text = [](const char* id) { return MessageManager::Instance()->GetRawMessage(id); };
    Show("<p>" + text("WRD70110091") + "</p><p><a href=\"" + address + "\">" + text("WRD80001178") + "</a></p>");
  });
}

void LIVEWebView::Show(const std::string& html) {
  if (page_) page_->Destroy();
  const auto place = [](const Ref<GameObject>& object, vec2 from, vec2 to, vec2 pivot) {
    object->anchorMin = from;
    object->anchorMax = to;
    object->pivot = pivot;
  };
  page_ = GameObject::Make("Page", Object());
  place(page_, {0, 0}, {1, 1}, {0.5f, 0.5f});
  page_->Add<Mask>();
  const Ref<ScrollArea> area = page_->Add<ScrollArea>();
  area->color = kClear;
  area->content = GameObject::Make("Content", page_);
  place(area->content, {0, 1}, {1, 1}, {0.5f, 1});

  constexpr float margin = 24, gap = 14;
  const float width = Object()->Area().size.x - 2 * margin;
  float y = margin;
  for (const PageBlock& block : ReadPage(html)) {
    const Ref<GameObject> row = GameObject::Make("Row", area->content);
    place(row, {0, 1}, {0, 1}, {0, 1});
    float height = 0;
    if (block.kind == PageBlock::Picture) {
      height = width * 0.4f;
      const Ref<Image> image = row->Add<Image>();
      image->keepsShape = true;
      image->isTouchable = false;
      image->color = kClear;  // until the picture is there
      LoadPicture(image, AddressOfLink(address_, block.text));
    } else {
      const Ref<Text> text = row->Add<Text>();
      const bool isHeading = block.kind <= PageBlock::SmallHeading;
      text->isPlain = text->wraps = true;
      text->text = (block.kind == PageBlock::Item ? "・" : "") + block.text;
      text->size = block.kind == PageBlock::Heading ? 32 : isHeading ? 22 : 20;
      if (isHeading) text->font = "Bold";
      text->color = block.link.empty() ? Look::ink : Look::lagoon;
      text->verticalAlign = Text::Top;
      height = text->WantedSize(width).y;
    }
    row->size = {width, height};
    row->localPosition = {margin, -y, 0};
    if (!block.link.empty()) {
      const Ref<Button> link = row->Add<Button>();
      link->color = kClear;
      link->Clicked.Add(this, [this, to = block.link] { Follow(to); });
    }
    y += height + gap;
  }
  area->content->size = {0, y + margin};
}

void LIVEWebView::LoadPicture(const Ref<Image>& image, const std::string& address) {
  if (address.empty()) return;
  const std::string file = Files::Saved("page/" + Cipher::Sha1(address));
  HttpCall::Send({.address = address, .file = file, .isTemporary = true}, image, [=, this](const HttpAnswer& answer) {
    if (answer.status != 200) return;
    const auto show = [=, this](const Ref<Bundle>& picture) {
      if (!picture) return;
      pictures_.push_back(picture);
      image->texture = picture->Get<Texture>();
      image->color = kWhite;
    };
    Bundle::Open(file, image, show, [](const std::string& stored) { return Bundle::OfPicture(stored); });
  });
}

void LIVEWebView::Follow(const std::string& link) {
  if (link.starts_with(messageScheme)) return onMessageEvent(MessageOf(link));
  const std::string address = AddressOfLink(address_, link);
  if (address.empty()) return LogError("a page links to another server: {0}", link);
  OpenWebView(address);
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

// ---- actions

ACTION(LIVE_WebView_Open, OwnerObject webViewObject, const std::string& url) {
  webViewObject.Get<LIVEWebView>()->OpenWebView(url);
}
ACTION(LIVE_WebView_OpenPost, OwnerObject webViewObject, const std::string& url, const std::string& postName1,
       const std::string& postValue1, const std::string& postName2, const std::string& postValue2,
       const std::string& postName3, const std::string& postValue3, const std::string& postName4,
       const std::string& postValue4, const std::string& postName5, const std::string& postValue5) {
  std::vector<std::pair<std::string, std::string>> pairs{{postName1, postValue1},
                                                         {postName2, postValue2},
                                                         {postName3, postValue3},
                                                         {postName4, postValue4},
                                                         {postName5, postValue5}};
  std::erase_if(pairs, [](const auto& pair) { return pair.first.empty(); });
  webViewObject.Get<LIVEWebView>()->OpenWebViewPost(url, pairs);
}
ACTION(LIVE_WebView_Close, OwnerObject webViewObject) { webViewObject.Get<LIVEWebView>()->CloseWebView(); }
ACTION(LIVE_WebView_RegisterMessageEventManager, OwnerObject webViewObject) {
  webViewObject.Get<LIVEWebView>()->CheckMessages();
}
STAYING_ACTION(LIVE_WebView_OnMessageEvent, OwnerObject webViewObjct, EventName messageEvent,
               Out<std::string> rawMessageText) {
  webViewObjct.Get<LIVEWebView>()->onMessageEvent.Add(this, [=, this](const WebMessage& message) {
    rawMessageText = message.rawMessage;
    Send(messageEvent);
  });
}
}  // namespace Live
