// The list of the present box, filtered and sorted by the player's options.
#pragma once

#include <set>

#include "game/api/records/present.h"
#include "game/data/config/game_enums.h"

namespace Live {
enum class PresentTab { All, Card, Ticket, Item };
NAMES(PresentTab, All, Card, Ticket, Item)
std::set<int> TypesOn(PresentTab tab);  // ItemTypes; none: all of them

struct PresentFilter {
  enum class Expiry { All, Yes, No };  // Yes: only presents that expire

  std::set<int> itemTypes;  // an empty set lets all of them through, as below
  Expiry expiry = Expiry::All;
  std::set<int> rarities, attributes;  // of cards
  bool isNewestFirst = false;

  std::vector<Api::PlayerPresent> Choose(const std::vector<Api::PlayerPresent>& box) const;  // `box`: oldest first
  int Choices() const;  // how many kinds of choices narrow the list, besides the tab
};

// Why the player has received it; empty if its master data is missing.
std::string PresentReason(const Api::PlayerPresent& present);
// An entry of the history as a present, with the time at which it was received.
Api::PlayerPresent ReceivedPresent(const Api::PlayerPresentLog& log);
}  // namespace Live
