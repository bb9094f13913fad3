// Other players: guests of a live, friends and entries in rankings.
#pragma once

#include "tools/server/game/player.h"

namespace server {
struct Friend {
  int Player = 0;  // the id of the other player, who has such a record, too
  // FriendStatusType. RequestFromUser: the player has asked him; RequestToUser: he has asked the player.
  int Status = 0;
  FIELDS(Friend, Player, Status)
};
FriendStatusType StatusOf(Player& player, int other);
bool IsFriend(Player& player, int other);  // also true for favourites

int PlayerWith(const std::string& guestKey);  // 0: the key is invalid
PlayerGuest GuestOf(Player& player, Player& other);
PlayerGuestSummary SummaryOf(Player& player, Player& other);
PlayerPlayData PlayDataOf(Player& player);
std::vector<Player*> GuestsFor(Player& player);  // for a live: friends first, then players with a similar rank

// Simulated players, called neighbours, who exist from the start and make progress every day.
void SettleNeighbours(Game& game);
int NeighbourPoints(const Player& neighbour, int eventId, double share);  // `share`: how much of the festival is over
}  // namespace server
