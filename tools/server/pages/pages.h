// The pages that the game shows. Their texts are in content/pages.json and content/news.json, in both languages. '|'
// separates lines, and the first character of a line tells what it is:
//
//   #Heading      ?Question (the lines below it unfold)      ・Item of a list      !Picture, like card:10401
//   >Scene>Text   a button that leads to a scene of the game
//   {0}           a value, in pages that the server fills in
//
// game/data/services/web_page.h lists the HTML that the game can show.
#pragma once

#include "tools/server/game/news.h"
#include "tools/server/server.h"

namespace server {
// Serves all pages. Those about the game, like the chances of a scout, need the game.
void AddPages(Server& server, const std::string& texts, std::shared_ptr<Game> game);

struct PageRequest {
  std::string path;  // as in PageText
  bool isJapanese = false;
  std::map<std::string, std::string> form;  // what the player has sent
  std::string token;                        // of the player; both are missing before the login
  int player = 0;
};

std::string Safe(std::string_view text);
std::string Body(std::string_view text);  // the HTML of a text from the files above

// They return the body below the title, or nothing if there is no such page.
std::string RatesPage(Game& game, int gachaId, bool isSpecial);
std::string NewCardsPage(Game& game, int gachaId);
}  // namespace server
