// The news from content/news.json. Those of monthly events return each month.
#pragma once

#include "tools/server/game/game.h"

namespace server {
struct InBothLanguages {
  std::string tw, ja;
  const std::string& In(bool isJapanese) const { return isJapanese ? ja : tw; }
  FIELDS(InBothLanguages, tw, ja)
};
struct News {
  int id = 0;
  std::string when;  // "always", "festival", "festival-result", "pick-up"
  int jump = 0;      // the screen that its banner opens; 0: no banner
  std::string option;
  InBothLanguages title, ticker, text;
  std::string Banner(bool isJapanese) const { return Format("news_{0}_{1:00}.png", isJapanese ? "jp" : "tw", id); }
  FIELDS(News, id, when, jump, option, title, ticker, text)
};
struct CurrentNews {
  int64_t begin = 0;  // the start time of the event that it is about
  News news;
  // Different each month. Its last digit names the picture and the page of the news.
  int Id() const { return int(begin / 3600 * 10) + news.id; }
};
// The newest first. A reader without points gets no result of a festival; none: somebody whom the server doesn't know.
std::vector<CurrentNews> NewsOf(const Game& game, Player* reader);
bool AwaitsResult(Player& player);  // of the festival whose results are shown
}  // namespace server
