// What draws do with cards, too.
#pragma once

#include "tools/server/game/player.h"

namespace server {
// These cards and items become experience of the base card, and perhaps a higher skill. They are not free for it:
// refused.
CardStrengthenInfo Strengthen(Player& player, int baseNo, const std::vector<int>& cards,
                              const std::vector<PlayerStrengthenItem>& items = {});
bool CanLearn(Player& player, int no);  // false: it is at its best, or he does not have it
CardSellInfo Sell(Player& player, const std::vector<int>& cards);
// Copies of the same card, evolved or not.
CardLimitBreakInfo BreakLimit(Player& player, int baseNo, const std::vector<int>& copies);
bool IsSameCard(const MasterCard& a, const MasterCard& b);
int MaxLimitBreak(const Master& master, const PlayerCard& card);
}  // namespace server
