// The news from content/news.json. Those of monthly events return each month.
#pragma once

#include "tools/server/game/game.h"
#include "tools/server/pages/texts.h"

namespace server {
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
