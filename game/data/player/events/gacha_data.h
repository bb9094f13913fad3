// The gachas of these days.
#pragma once

#include <memory>

#include "game/api/records/data/kinds.h"
#include "game/api/records/data/schedules.h"

namespace Live {
struct ItemData;

namespace GachaDataUtility {
// The gachas that are open now, in the order of lists. Of the usual ones and of those for friend points only the one
// with the highest priority counts, and one for tickets only when the player has such a ticket.
std::vector<Api::GachaSchedule> DisplayableDataList();
}  // namespace GachaDataUtility

// The day for which the server has last told which discounts are still there. On the next day all of them are.
struct DiscountDay {
  int64_t day = 0;
};

namespace GachaUtility {
bool IsOn(int gachaId);  // now

// What the player has seen is kept on the device. A gacha that starts again is new again, and the one for friend points
// is never new.
bool IsBrowsedGacha(const Api::GachaSchedule& gacha);
void RegisterBrowsedGacha(const Api::GachaSchedule& gacha);

// The player's ticket that pays for so many draws at once: 1 or 10. Most gachas take the same tickets; one for tickets
// takes only its own. Null: the player has none.
std::shared_ptr<ItemData> GetGachaTicketItemData(GachaType type, int gachaId, int draws);
int GetGachaTicketNum(GachaType type, int gachaId, int draws);
bool HasGachaTicket(GachaType type, int gachaId);

bool IsLotOnceDiscountMode(const Api::GachaSchedule& gacha);  // today's cheaper draw is still there
}  // namespace GachaUtility
}  // namespace Live
