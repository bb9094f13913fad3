// Finds cards of the master data.
#pragma once

#include <vector>

#include "game/data/config/game_enums.h"

namespace Live::MasterCardUtility {
inline constexpr RarityBitFlg anyRarity{~0};
// The ids in the order of the table. 0 and NONE: of all idols, of all attributes.
std::vector<int> FindCardIds(int characterId, AttributeType attribute, RarityBitFlg rarities = anyRarity);
}  // namespace Live::MasterCardUtility
