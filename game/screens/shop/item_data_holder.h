// The items of a screen on which the player chooses how many of them to use.
#pragma once

#include "engine/object.h"
#include "game/data/player/item_data.h"
#include "game/framework/words.h"

namespace Live {
class ItemDataHolder : public Component {
  FIELDS_OF(ItemDataHolder, Component)

 public:
  ItemDataList dataList;           // shared with other screens, like the UseCount of each
  int totalSelectedItemCount = 0;  // of all items

  void SetUpData(ItemDataList items);
  // The player's items of these types, or all without a type. `isUseItemInitialize`: none of them is chosen any more.
  void SetUpData(const std::vector<int>& itemTypes, bool isUseItemInitialize, bool isUseCountNot0, bool isOwnCountNot0);
  void ChangeUseCount(ItemData& item, int by);  // from 0 to as many as the player has
  void ClearUseCount();
};
}  // namespace Live
