// Offers more room for cards to a player whose box is full.
#pragma once

#include <string>

#include "engine/task.h"

namespace Live {
// Offers to enlarge the card box, to practise or to sell. Ends when the dialogs have closed.
engine::Task OfferCardRoom(std::string title, std::string text);
}  // namespace Live
