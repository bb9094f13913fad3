// Queries for the rules whose values the server can change.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/common_keys.h"
#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/common.h"

namespace Live {
// Each player belongs to one of ten groups, which have different happy hours.
enum class PlayerGroupType { J, A, B, C, D, E, F, G, H, I };
NAMES(PlayerGroupType, J, A, B, C, D, E, F, G, H, I)

namespace MasterCommonUtility {
const MasterCommon* FetchMasterCommon(std::string_view commonKey);
inline const MasterCommon* FetchMasterCommon(MasterCommonKeyType type) { return FetchMasterCommon(NameOf(type)); }
// Logs an error and returns `otherwise` if the value is missing or not a number.
int GetNumber(MasterCommonKeyType type, int otherwise = 0);

inline int GetMaxFriendshipLevel() { return GetNumber(MasterCommonKeyType::friendship_level_cap); }
PlayerGroupType GetPlayerGroupId(int playerId);
int GetDamage(DifficultyType type);             // life that a miss costs, before its correction
float GetParamCoefficient(AttributeType type);  // percent that a song of this attribute leaves of a card's values
int GetFriendPoint(FriendStatusType status);

// The filled part of a graph, from 0 to 1. It is full at the maximum that the server sets for units.
enum class ParamGraphMaxType { Unit, Memory };
float GetParamGraph(ParamGraphMaxType type, int param, int maxParam = 0);
}  // namespace MasterCommonUtility
}  // namespace Live
