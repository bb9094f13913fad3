// What content/pages.json and content/news.json say. The packer reads them too, and tells what is wrong in them.
#pragma once

#include "engine/fields.h"
#include "engine/format.h"

namespace server {
struct InBothLanguages {
  std::string tw, ja;
  const std::string& In(bool isJapanese) const { return isJapanese ? ja : tw; }
  FIELDS(InBothLanguages, tw, ja)
};

struct PageText {
  std::string path;  // "legal/stonerule" for .../legal/tw/stonerule.html, "help" for .../help/tw/index.html
  InBothLanguages title, text;
  FIELDS(PageText, path, title, text)
};
struct AllPages {
  std::vector<PageText> pages;
  FIELDS(AllPages, pages)
};

struct News {
  int id = 0;
  std::string when;  // "always", "festival", "festival-result", "pick-up"
  int jump = 0;      // the screen that its banner opens; 0: no banner
  std::string option;
  InBothLanguages title, ticker, text;
  std::string Banner(bool isJapanese) const {
    return engine::Format("news_{0}_{1:00}.png", isJapanese ? "jp" : "tw", id);
  }
  FIELDS(News, id, when, jump, option, title, ticker, text)
};
struct AllNews {
  std::vector<News> news;
  FIELDS(AllNews, news)
};
}  // namespace server
