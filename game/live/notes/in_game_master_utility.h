// Derives the parameters of a live from the master data, the player's cards and the settings.
#pragma once

#include <span>

#include "game/live/notes/music_game_manager.h"

namespace Live::InGame::InGameMasterUtility {
// Everything but the chart, which DataSources loads. `cards` holds all cards of the player.
MusicGameParameter GetGameParameter(const InGameLiveParameter& live, std::span<const Api::PlayerCard> cards);

// The cards and skills of the unit and its guest.
UnitStrength GetUnitStrength(const InGameLiveParameter& live, std::span<const Api::PlayerCard> cards);
float GetFixedDamage(DifficultyType difficulty, TimingResultType result);  // life that this result costs
float GetTensionBonus();                                                   // for the points, with a full fever gauge
// By how much the master data raises such cards, or such a value of them, from 0 on. For anything else it is -1.
float GetAttributeScoreBonus(AttributeType attribute);
float GetCardParameterScoreBonus(CardParameterType parameter);
using PointRules::ConvertPercentageValue;
}  // namespace Live::InGame::InGameMasterUtility
