// Other players: guests of a live, friends and entries in rankings.
#pragma once

#include "game/api/records/live_play.h"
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

// A guest whom the player may take to a live, with her card as he was told about it.
struct OfferedGuest {
  int Player = 0;  // her id
  int CardId = 0, Level = 0, LimitBreak = 0;
  bool operator==(const OfferedGuest&) const = default;
  FIELDS(OfferedGuest, Player, CardId, Level, LimitBreak)
};
// The guest of this live. Refuses one who was not offered.
std::optional<OfferedGuest> GuestOf(Player& player, const RequestLivePlayStart& request);

// A place in a ranking. Equal results share the higher place.
struct Placed {
  int player;
  int result;
  int place = 0;
};
// Those from one place to another, of all results with the best first.
std::vector<Placed> PlacesOf(std::vector<Placed> results, int from, int to);

// The players of all festivals, counted by their points in groups of several sizes. So to tell a rank takes the same
// time for any number of players.
void CountPoints(AccountFile& file);  // at each start, because the file may have been repaired

// Simulated players, called neighbours. Some live in the town from the start and come forward with the player.
void SettleNeighbours(Game& game);
void LetNeighboursPractise(Player& player);
std::string IntroductionOf(const Player& other, const Player& reader);  // neighbours speak the reader's language
int64_t LoginOfNeighbour(const Game& game, int id);                     // his last one; they come every day
// Festivals have thousands more, one for each place that has a reward. Each of them settles when somebody visits him.
class FestivalCrowd {
 public:
  // `hours`: for how long they have played. Their points are those of players of this rank, with more or less
  // eagerness.
  FestivalCrowd(int eventId, int places, double hours, int rank);
  int Points(int place) const;
  int Above(int points) const;  // how many have more
  PlayerGuestSummary SummaryAt(Player& reader, int place) const;
  Player* Settled(Game& game, int id) const;  // null: he does not take part

 private:
  int Swapped(int number) const;  // the place of a player, or the player in a place
  int RankAt(int place) const;
  int eventId_, places_;
  double hours_;
  int rank_;
};
Player* FindRival(Player& player, int id);  // in the present festival; null: there is none
}  // namespace server
