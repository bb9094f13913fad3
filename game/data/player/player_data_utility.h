// Questions about what the player has.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/data/session/player_data.h"

namespace Live {
namespace PlayerDataUtility {
inline constexpr size_t MainCardNoListLength = 5, SubCardNoListLength = 10;  // of a unit

// None: he has none of that number, which is logged.
const Api::PlayerCard* FindPlayerCard(int cardNo);
const Api::PlayerUnit* FindUnit(int unitNo);
}  // namespace PlayerDataUtility

namespace UnitUtility {
// The cards that support a unit best in a song of this attribute, the strongest first; 0 where there are no more.
std::vector<int> SortSubCardNoList(const Api::PlayerUnit& unit, AttributeType musicAttribute);
}  // namespace UnitUtility
}  // namespace Live
