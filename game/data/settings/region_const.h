// The region and the language of this build.
#pragma once

#include "game/data/config/game_const.h"

namespace Live::RegionConst {
inline constexpr GameConst::RegionType DefaultRegionType = GameConst::RegionType::Taiwan;
inline constexpr GameConst::Language DefaultLanguage = GameConst::Language::Taiwan;  // until the player chooses
GameConst::Language Language();                                                      // the player's

// The folder of its files: "ja" or "tw".
constexpr const char* GetLanguageString(GameConst::Language language) {
  return language == GameConst::Language::Taiwan ? "tw" : "ja";
}
inline const char* GetLanguageString() { return GetLanguageString(Language()); }
}  // namespace Live::RegionConst
