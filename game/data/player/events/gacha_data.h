// The gachas of these days.
#pragma once

#include "game/api/records/data/schedules.h"

namespace Live {
namespace GachaDataUtility {
// The gachas that are open now, in the order of lists. Of the usual ones and of those for friend points only the one
// with the highest priority counts, and one for tickets only when the player has such a ticket.
std::vector<Api::GachaSchedule> DisplayableDataList();
}  // namespace GachaDataUtility

namespace GachaUtility {
// What the player has seen is kept on the device. A gacha that starts again is new again, and the one for friend points
// is never new.
bool IsBrowsedGacha(const Api::GachaSchedule& gacha);
void RegisterBrowsedGacha(const Api::GachaSchedule& gacha);
bool HasTicketFor(int gachaId);
}  // namespace GachaUtility
}  // namespace Live
