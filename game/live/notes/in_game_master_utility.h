// What the master data and the player's cards make of a live.
#pragma once

#include <span>

#include "game/live/data/in_game_live_parameter.h"
#include "game/live/notes/note_const.h"
#include "game/live/notes/unit_cards.h"

namespace Live::InGame::InGameMasterUtility {
// Who plays it, and how strong they are; `cards` are all that the player has.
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
