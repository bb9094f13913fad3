// Where this game is at home, and what it speaks.
#pragma once

#include "game/data/config/game_const.h"

namespace Live::RegionConst {
inline constexpr GameConst::RegionType DefaultRegionType = GameConst::RegionType::Taiwan;
GameConst::Language DefaultLanguage();  // until the player chooses another one
GameConst::Language Language();         // the player's

// The folder of its files: "ja" or "tw".
constexpr const char* GetLanguageString(GameConst::Language language) {
  return language == GameConst::Language::Taiwan ? "tw" : "ja";
}
inline const char* GetLanguageString() { return GetLanguageString(Language()); }
}  // namespace Live::RegionConst
