// The pages that the game shows: help, terms, credits and news, in both languages. Their texts are in
// content/pages.json and content/news.json. '|' separates lines; a line begins with '#' when it is a heading, with '・'
// when it belongs to a list, and ">Scene>text" is a link to a scene of the game.
#include <algorithm>

#include "engine/fields.h"
#include "engine/log.h"
#include "tools/server/server.h"

namespace server {
namespace {
struct InBothLanguages {
  std::string tw, ja;
  FIELDS(InBothLanguages, tw, ja)
};
struct Page {
  std::string path;
  int id = 0;  // of news
  std::string when;
  InBothLanguages title, text;
  FIELDS(Page, path, id, when, title, text)
};
struct Pages {
  std::vector<Page> pages, news;
  FIELDS(Pages, pages, news)
};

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

std::string Html(const Page& page, bool isJapanese) {
  const auto in = [&](const InBothLanguages& text) -> std::string_view { return isJapanese ? text.ja : text.tw; };
  std::string html = "<h1>" + Safe(in(page.title)) + "</h1>\n";
  for (std::string_view rest = in(page.text); !rest.empty();) {
    const std::string_view line = rest.substr(0, rest.find('|'));
    rest.remove_prefix(std::min(rest.size(), line.size() + 1));
    static constexpr std::string_view bullet = "・";
    if (line.starts_with('#')) html += "<h2>" + Safe(line.substr(1)) + "</h2>\n";
    else if (line.starts_with(bullet)) html += "<li>" + Safe(line.substr(bullet.size())) + "</li>\n";
    else if (const size_t end = line.find('>', 1); line.starts_with('>') && end != line.npos)
      html += "<p><a href=\"game:transition?scenename=" + Safe(line.substr(1, end - 1)) + "\">" +
              Safe(line.substr(end + 1)) + "</a></p>\n";
    else if (!line.empty()) html += "<p>" + Safe(line) + "</p>\n";
  }
  return html;
}

bool Has(const std::string& path, std::string_view part) { return ("/" + path).find(part) != std::string::npos; }
}  // namespace

void AddPages(Server& server, const std::string& pages, const std::string& news) {
  Pages all;
  if (!engine::FromJson(pages, all, "pages.json") || !engine::FromJson(news, all, "news.json")) return;
  server.Add("/resource/live_information/", [all = std::move(all)](const Request& request) {
    const bool isJapanese = Has(request.rest, "/ja/");
    std::string html;
    if (Has(request.rest, "/information/")) {
      const std::string name = request.rest.substr(request.rest.rfind('/') + 1);
      for (const Page& one : all.news)
        if (name == "update.html" || (name == "open.html" && one.when != "always") ||
            name == std::to_string(one.id) + ".html")
          html += Html(one, isJapanese);
      if (name == "bug.html")
        html = isJapanese ? "<p>現在、お知らせする不具合はありません。</p>" : "<p>目前沒有已知的問題。</p>";
    }
    for (const Page& one : all.pages)
      if (Has(request.rest, "/" + one.path + "/") || Has(request.rest, "/" + one.path + ".html"))
        html = Html(one, isJapanese);
    if (html.empty()) return Answer{.status = 404};
    return Answer{.body = "<!DOCTYPE html>\n<meta charset=\"utf-8\">\n" + html,
                  .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
  });
}
}  // namespace server
