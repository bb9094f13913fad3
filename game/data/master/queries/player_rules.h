// The energy, the rank and the friends of a player, and what food and tickets are worth. The game shows it, and its
// server counts with it, too; each reads the tables in its own way.
#pragma once

#include <algorithm>

#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/tables/items.h"

namespace Live::PlayerRules {
// ---- energy

// The seconds in which a point comes back, by the setting life_recovery_time.
constexpr int RecoveryTime(int setting) {
  constexpr int usual = 300;
  return setting > 0 ? setting : usual;
}
// The last count with what has come back since then.
constexpr int StaminaAt(const Api::PlayerInfo& player, int64_t now, int recoveryTime) {
  if (player.Stamina >= player.MaxStamina) return std::max(player.Stamina, 0);
  const int64_t grown = std::max<int64_t>(now - player.StaminaRecoverTime, 0) / recoveryTime;
  return int(std::clamp<int64_t>(player.Stamina + grown, 0, player.MaxStamina));
}
constexpr int StaminaOf(const MasterItem& food, int maxStamina) {
  return food.ArgumentNum2 ? food.ArgumentNum2 : maxStamina;
}

// ---- ranks

// The last rank of the table, or an earlier one: the setting player_level_cap.
inline int HighestRank(const std::vector<MasterPlayerLevel>& ranks, int cap) {
  int highest = 1;
  for (const MasterPlayerLevel& rank : ranks)
    if (rank.PlayerLevel <= cap) highest = std::max(highest, rank.PlayerLevel);
  return highest;
}

// ---- friends

inline constexpr int mostFavorites = 5;

// ---- tickets for scouts

// A scout for tickets takes only its own ones. All others share theirs, but the one for friend points takes none.
constexpr bool IsTicketFor(const MasterItem& item, GachaType type, int gachaId) {
  enum { ForMost = 1, ForOne };
  if (item.ItemType != int(ItemType::GachaTicket) || type == GachaType::Friend) return false;
  return type == GachaType::Ticket ? item.ArgumentNum1 == ForOne && item.ArgumentId1 == gachaId
                                   : item.ArgumentNum1 == ForMost;
}
}  // namespace Live::PlayerRules
