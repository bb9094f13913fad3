// Card functions that scouts use, too.
#pragma once

#include "tools/server/game/player.h"

namespace server {
// Turns cards and items into experience for the base card, and perhaps a higher skill level. Refuses cards that are in
// use.
CardStrengthenInfo Strengthen(Player& player, int baseNo, const std::vector<int>& cards,
                              const std::vector<PlayerStrengthenItem>& items = {});
bool CanLearn(Player& player, int no);  // false: the skill has its highest level, or the player does not own the card
CardSellInfo Sell(Player& player, const std::vector<int>& cards);
CardLimitBreakInfo BreakLimit(Player& player, int baseNo, const std::vector<int>& copies);
int MaxLimitBreak(const Master& master, const PlayerCard& card);
void Evolve(Player& player, int no);  // without materials; refuses cards that cannot evolve
}  // namespace server
