// What the master data, the player's cards and his settings make of a live.
#pragma once

#include <span>

#include "game/live/notes/music_game_manager.h"

namespace Live::InGame::InGameMasterUtility {
// All but its notes, which are read from the files of the live. `cards` are all that the player has.
MusicGameParameter GetGameParameter(const InGameLiveParameter& live, std::span<const Api::PlayerCard> cards);

// Who plays it, and how strong they are.
UnitStrength GetUnitStrength(const InGameLiveParameter& live, std::span<const Api::PlayerCard> cards);
float GetFixedDamage(DifficultyType difficulty, TimingResultType result);  // life that it costs

// Rates are kept as percents with five decimals: 10000000 is 1.
constexpr float ConvertPercentageValue(int value) { return float(value) * 1e-7f; }

// Who is seen where there is no stage.
struct InGame2DSet {
  std::vector<int> sdCharaIDs, charaIDs, cardIDs;
  int stageID = 0;
};
InGame2DSet GetCurrent2DModeSet(const InGameLiveParameter& live, std::span<const Api::PlayerCard> cards);
}  // namespace Live::InGame::InGameMasterUtility
