// Other players, as guests of a live, friends and names in rankings.
#pragma once

#include "tools/server/game/player.h"

namespace server {
struct Friend {
  int Player = 0;  // the other one; he has a record of the same kind
  int Status = 0;  // FriendStatusType
  FIELDS(Friend, Player, Status)
};
FriendStatusType StatusOf(Player& player, int other);
bool IsFriend(Player& player, int other);  // a favourite, too

int PlayerWith(const std::string& guestKey);  // 0: this is no key
PlayerGuest GuestOf(Player& player, Player& other);
PlayerGuestSummary SummaryOf(Player& player, Player& other);
PlayerPlayData PlayDataOf(Player& player);
}  // namespace server
