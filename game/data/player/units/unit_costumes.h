// Costumes for units.
#pragma once

#include "game/api/records/data/cards.h"

namespace Live {
enum class CostumeAutoSelectPriority { NONE, MatchCenter, MatchMainCard, RandomSame, Random };
NAMES(CostumeAutoSelectPriority, NONE, MatchCenter, MatchMainCard, RandomSame, Random)

namespace UnitUtility {
// Chooses them among those that the idols have. MatchCenter: the dress of the centre, for all who have it. RandomSame:
// any dress that all have. False: not every idol has found one.
bool ChooseCostumes(Api::PlayerUnit& unit, CostumeAutoSelectPriority wish);
int NextCostume(int characterId, int costumeId);  // the one after it in her wardrobe, and then the first
}  // namespace UnitUtility
}  // namespace Live
