// Other players, as guests of a live, friends and names in rankings.
#pragma once

#include "tools/server/game/player.h"

namespace server {
struct Friend {
  int Player = 0;  // the other one; he has a record of the same kind
  int Status =
      0;  // FriendStatusType. RequestFromUser: the player has asked him; RequestToUser: he has asked the player
  FIELDS(Friend, Player, Status)
};
FriendStatusType StatusOf(Player& player, int other);
bool IsFriend(Player& player, int other);  // a favourite, too

int PlayerWith(const std::string& guestKey);  // 0: this is no key
PlayerGuest GuestOf(Player& player, Player& other);
PlayerGuestSummary SummaryOf(Player& player, Player& other);
PlayerPlayData PlayDataOf(Player& player);
std::vector<Player*> GuestsFor(Player& player);  // of a live: friends first, then players of about his rank

// Some dozen players live in the town from its first day on. They have grown to their ranks, and play on.
void SettleNeighbours(Game& game);
int NeighbourPoints(const Player& neighbour, int eventId, double share);  // when so much of the festival is over
}  // namespace server
