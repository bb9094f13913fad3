// The settings that the server tunes, and what follows from them.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/common_keys.h"
#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/common.h"

namespace Live {
// Players are in one of ten groups, whose happy hours differ.
enum class PlayerGroupType { J, A, B, C, D, E, F, G, H, I };
NAMES(PlayerGroupType, J, A, B, C, D, E, F, G, H, I)

namespace MasterCommonUtility {
const MasterCommon* FetchMasterCommon(std::string_view commonKey);
inline const MasterCommon* FetchMasterCommon(MasterCommonKeyType type) { return FetchMasterCommon(NameOf(type)); }
int GetNumber(MasterCommonKeyType type, int otherwise = 0);  // otherwise: it is missing or no number, which is logged

inline int GetMaxFriendshipLevel() { return GetNumber(MasterCommonKeyType::friendship_level_cap); }
PlayerGroupType GetPlayerGroupId(int playerId);
int GetDamage(DifficultyType type);             // life that a miss costs, before its correction
float GetParamCoefficient(AttributeType type);  // percent that a song of this attribute leaves of a card's values
int GetFriendPoint(FriendStatusType status);

// How far a graph is filled, from 0 to 1. The most that a unit can have is a setting.
enum class ParamGraphMaxType { Unit, Memory };
float GetParamGraph(ParamGraphMaxType type, int param, int maxParam = 0);
}  // namespace MasterCommonUtility
}  // namespace Live
