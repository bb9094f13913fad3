// Costumes for units.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/tables/characters.h"

namespace Live {
enum class CostumeAutoSelectPriority { NONE, MatchCenter, MatchMainCard, RandomSame, Random };
NAMES(CostumeAutoSelectPriority, NONE, MatchCenter, MatchMainCard, RandomSame, Random)

namespace UnitUtility {
// Chooses them among those that the idols have. MatchCenter: the dress of the centre, for all who have it. RandomSame:
// any dress that all have. False: not every idol has found one.
bool ChooseCostumes(Api::PlayerUnit& unit, CostumeAutoSelectPriority wish);
int NextCostume(int characterId, int costumeId);  // the one after it in her wardrobe, and then the first
// The pictures of costumes show their owner. On anybody else one is shown on its hanger, and her name stands with it.
std::pair<ImageUtility::ImageType, ImageUtility::Keys> PictureOfCostume(int characterId, const MasterCostume& costume);
std::string NameOfCostume(int characterId, const MasterCostume& costume);
}  // namespace UnitUtility
}  // namespace Live
