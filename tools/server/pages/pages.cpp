#include "tools/server/pages/pages.h"

#include <algorithm>
#include <charconv>

#include "engine/date.h"
#include "game/data/session/network_setting.h"
#include "tools/server/game/accounts.h"

namespace server {
// ---- from text to HTML

std::string Safe(std::string_view text) {
  std::string safe;
  for (const char c : text) {
    if (c == '<') safe += "&lt;";
    else if (c == '>') safe += "&gt;";
    else if (c == '&') safe += "&amp;";
    else if (c == '"') safe += "&quot;";
    else safe += c;
  }
  return safe;
}

std::string Body(std::string_view text) {
  static constexpr std::string_view bullet = "・";
  std::string html;
  bool isFolded = false;
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find('|'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    if (line.empty()) continue;
    const std::string rest = Safe(line.substr(1));
    const size_t end = line.find('>', 1);
    if (line[0] == '#') html += "<h2>" + rest + "</h2>\n";
    else if (line[0] == '?') {
      html += (isFolded ? "</details>\n" : "") + ("<details><summary>" + rest) + "</summary>\n";
      isFolded = true;
    } else if (line[0] == '!') html += "<img src=\"" + rest + "\">\n";
    else if (line[0] == '>' && end != line.npos)
      html += "<p><a href=\"game:transition?scenename=" + Safe(line.substr(1, end - 1)) + "\">" +
              Safe(line.substr(end + 1)) + "</a></p>\n";
    else if (line.starts_with(bullet)) html += "<li>" + Safe(line.substr(bullet.size())) + "</li>\n";
    else html += "<p>" + Safe(line) + "</p>\n";
  }
  return html + (isFolded ? "</details>\n" : "");
}

namespace {
// ---- requests

std::string Unescaped(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    int code = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(&text[i + 1], &text[i + 1] + 2, code, 16).ptr == &text[i + 1] + 2)
      plain += char(code), i += 2;
    else plain += text[i] == '+' ? ' ' : text[i];
  }
  return plain;
}

PageRequest Read(const Request& request) {
  PageRequest asked{.isJapanese = request.Header("Accept-Language").starts_with("ja"),
                    .token = request.Header(Live::NetworkSetting::HttpRequestPlayerToken),
                    .player = std::atoi(request.Header(Live::NetworkSetting::HttpRequestPlayerId).c_str())};
  std::string_view path = request.rest;
  if (path.ends_with(".html")) path.remove_suffix(5);
  while (!path.empty()) {
    const std::string_view part = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), part.size() + 1));
    if (part == "ja" || part == "tw") asked.isJapanese = part == "ja";
    else if (!part.empty() && part != "index" && part != "android")
      asked.path += (asked.path.empty() ? "" : "/") + std::string(part);
  }
  for (std::string_view rest = request.body; !rest.empty();) {
    const std::string_view pair = rest.substr(0, rest.find('&'));
    rest.remove_prefix(std::min(rest.size(), pair.size() + 1));
    if (const size_t equals = pair.find('='); equals != pair.npos)
      asked.form[Unescaped(pair.substr(0, equals))] = Unescaped(pair.substr(equals + 1));
  }
  return asked;
}

std::string Html(const std::string& title, const std::string& body) {
  return "<!DOCTYPE html>\n<meta charset=\"utf-8\">\n<h1>" + title + "</h1>\n" + body;
}

class Pages {
 public:
  Pages(std::vector<PageText> texts, std::shared_ptr<Game> game) : texts_(std::move(texts)), game_(std::move(game)) {}

  Answer Serve(const PageRequest& asked) const {
    std::string html;
    if (asked.path.starts_with("transfer/")) html = Transfer(asked);
    else if (game_ && asked.path.starts_with("information/"))
      game_->Enter([&](Game& game) { html = Information(game, asked); });
    else if (const PageText* text = Find(asked.path)) html = Written(*text, asked);
    else if (game_) game_->Enter([&](Game& game) { html = AboutGame(game, asked); });
    if (html.empty()) return {.status = 404};
    return {.body = html, .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
  }

 private:
  const PageText* Find(std::string_view path) const {
    const auto found = std::ranges::find(texts_, path, &PageText::path);
    return found == texts_.end() ? nullptr : &*found;
  }
  static std::string Written(const PageText& text, const PageRequest& asked, const std::string& value = "") {
    std::string body = text.text.In(asked.isJapanese);
    if (const size_t at = body.find("{0}"); at != body.npos) body.replace(at, 3, value);
    return Html(Safe(text.title.In(asked.isJapanese)), Body(body));
  }

  static std::string AboutGame(Game& game, const PageRequest& asked) {
    const std::string& path = asked.path;
    const int id = std::atoi(path.substr(path.rfind('/') + 1).c_str());
    const auto titled = [](std::string_view message, const std::string& body) {
      return body.empty() ? "" : Html("<data value=\"" + std::string(message) + "\"></data>", body);
    };
    if (path.starts_with("proportion/"))
      return titled("WRD70070004", RatesPage(game, id, path.starts_with("proportion/special/")));
    if (path.starts_with("new_memory/")) return titled("WRD70070005", NewCardsPage(game, id));
    return {};
  }

  static std::string DateOf(int64_t begin) {  // news that always hold have none
    return begin > 1 ? Format("<small>{0:M/d}</small> ", Date{begin, kZone}) : "";
  }

  // information/update has all news, information/open those of events, and information/3 the one with this id. A list
  // without news shows its own text.
  std::string Information(Game& game, const PageRequest& asked) const {
    const bool isKnown = game.accounts.StateOf(asked.token, asked.player, game.now) == Accounts::TokenState::Good;
    Player* const reader = isKnown ? game.Find(asked.player) : nullptr;
    const std::string name = asked.path.substr(asked.path.rfind('/') + 1);
    std::string list;
    for (const CurrentNews& one : NewsOf(game, reader)) {
      const auto& [begin, news] = one;
      const std::string title = Safe(news.title.In(asked.isJapanese));
      std::string body = Body(news.text.In(asked.isJapanese));
      if (news.jump) body = "<img src=\"/banners/" + news.Banner(asked.isJapanese) + "\">\n" + body;
      if (name == std::to_string(news.id)) return Html(title, body);
      if (name == "update" || (name == "open" && news.when != "always"))
        list += Format("<details id=\"{0}\"><summary>", one.Id()) + DateOf(begin) + title + "</summary>\n" + body +
                "</details>\n";
    }
    const PageText* text = Find(asked.path);
    if (!text) return {};
    return list.empty() ? Written(*text, asked) : Html(Safe(text->title.In(asked.isJapanese)), list);
  }

  // The old device gets a code, with which the new one takes over the account.
  std::string Transfer(const PageRequest& asked) const {
    const auto sent = [&](const char* name) {
      const auto found = asked.form.find(name);
      return found == asked.form.end() ? "" : found->second;
    };
    std::string page = asked.path, code;
    if (game_)
      game_->Enter([&](Game& game) {
        if (page == "transfer/reg") code = game.accounts.MakeTransferCode(sent("uuid"), game.now);
        if (page != "transfer/code") return;
        if (const int player = game.accounts.Transfer(sent("code"), sent("uuid"), game.now))
          game.Tell(Format("player {0} has moved to another device", player));
        else page = "transfer/wrong";
      });
    if (page == "transfer/reg" && code.empty()) page = "transfer/none";
    const PageText* text = Find(page);
    if (!text) return {};
    std::string html = Written(*text, asked, code);
    if (const size_t behind = html.find("</h2>\n"); !code.empty() && behind != html.npos)
      html.insert(behind + 6, "<p><a href=\"game:copy?text=" + code + "\">" + (asked.isJapanese ? "コピー" : "複製") +
                                  "</a></p>\n");
    if (page == "transfer/update" || page == "transfer/wrong")
      html += "<form action=\"/accounts/pages/code\"><input type=\"hidden\" name=\"uuid\" value=\"" +
              Safe(sent("uuid")) + "\"><input name=\"code\" placeholder=\"" +
              (asked.isJapanese ? "引き継ぎパスワード" : "轉移密碼") + "\"><button>" +
              (asked.isJapanese ? "引き継ぐ" : "轉移") + "</button></form>\n";
    return html;
  }

  const std::vector<PageText> texts_;
  const std::shared_ptr<Game> game_;
};
}  // namespace

void AddPages(Server& server, const std::string& texts, std::shared_ptr<Game> game) {
  AllPages all;
  if (!FromJson(texts, all, "pages.json")) return;
  const auto pages = std::make_shared<Pages>(std::move(all.pages), std::move(game));
  server.Add("/resource/live_information/", [=](const Request& request) { return pages->Serve(Read(request)); });
  for (const std::string_view folder : {"support", "site", "app"})
    server.Add(Format("/{0}/", folder), [=](const Request& request) {
      PageRequest asked = Read(request);
      asked.path = folder;
      return pages->Serve(asked);
    });
  // Below "accounts/pages/" are the platform's folders: i18n/ntv/101/reg/top.
  server.Add("/accounts/pages/", [=](const Request& request) {
    PageRequest asked = Read(request);
    const auto ends = [&](std::string_view name) { return asked.path.ends_with(name); };
    asked.path = ends("reg/top")      ? "transfer/reg"
                 : ends("update/top") ? "transfer/update"
                 : ends("code")       ? "transfer/code"
                                      : "recommend";
    return pages->Serve(asked);
  });
}
}  // namespace server
