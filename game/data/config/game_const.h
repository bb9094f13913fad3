// Enumerations and constants of the game, and the message ids of names.
#pragma once

#include <string_view>

#include "game/data/config/game_enums.h"

namespace Live::GameConst {
enum class Language { Japanese, Taiwan };
NAMES(Language, Japanese, Taiwan)
enum class RegionType { Japanese, Taiwan };
NAMES(RegionType, Japanese, Taiwan)
enum class DanceMode { Mode3D, Mode2D, None };
enum class DanceModeSpec { None, Low2D, High2D, Low3D, Middle3D, High3D, Worst3D };  // how much a device can show
NAMES(DanceModeSpec, None, Low2D, High2D, Low3D, Middle3D, High3D, Worst3D)
// The names as in the settings. Devices without a graphics processor get a 3D mode that nobody can choose.
constexpr DanceModeSpec ToChoice(DanceModeSpec spec) {
  return spec == DanceModeSpec::Worst3D ? DanceModeSpec::Low3D : spec;
}
enum class Version { Major, Minor, Revision };  // the parts of a version

inline constexpr std::string_view AppVersion = "1.0.0";

RarityType ToSimpleRarity(RarityType rarity);  // before the card was evolved

// Ids of messages; empty for types without a name.
std::string_view GetItemGeneralTermWrdId(ItemType type);
std::string_view GetItemUnitWrdId(ItemType type);  // the unit in which its pieces are counted
std::string_view GetExchangeItemTypeWrdId(ItemType itemType);
std::string_view GetDifficultyWrdId(DifficultyType difficulty);
}  // namespace Live::GameConst
