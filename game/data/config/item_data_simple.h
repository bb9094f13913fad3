// A cost or a reward: so many of this item.
#pragma once

#include "game/data/config/game_enums.h"

namespace Live {
struct ItemDataSimple {
  ItemType itemType = ItemType::NONE;
  int itemId = 0, itemCount = 0;
};
}  // namespace Live
