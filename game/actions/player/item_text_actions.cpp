// Actions of state machines that show items, whether the player has them or not.
#include "engine/machine.h"
#include "game/data/master/queries/cards.h"
#include "game/data/player/item_data.h"

namespace Live {
ACTION(LIVE_ItemData_GetData, ItemType _itemType, int _itemId, int _itemCount, std::string& _itemName,
       std::string& _itemCountText, int& _itemMaxCount) {
  const ItemData item(_itemType, _itemId, _itemCount);
  _itemName = item.SimpleItemName();
  _itemCountText = item.ItemCountText();
  _itemMaxCount = item.MaxStackCount();
}

// The unit in which its pieces are counted.
ACTION(LIVE_ItemData_GetUnitWard, ItemType _itemType, std::string& _unitWard) {
  _unitWard = ItemUtility::UnitOf(_itemType);
}
ACTION(LIVE_ItemData_GetUnitWordByInt, int _itemType, std::string& _unitWord) {
  _unitWord = ItemUtility::UnitOf(ItemType(_itemType));
}

// The extra items of a great success, for a card that strengthens another one.
ACTION(LIVE_MasterCardBase_GetGreatSuccessRewardData, RarityType _rarity, ItemType& _itemType, int& _itemId,
       std::string& _itemName, int& _itemCount, std::string& _itemCountText) {
  const auto reward = MasterCardBaseUtility::GetGreatSuccessReward(int(_rarity));
  if (!reward) return;
  const ItemData item(reward->itemType, reward->itemId, reward->itemCount);
  _itemType = item.ItemType;
  _itemId = item.ItemId;
  _itemName = item.SimpleItemName();
  _itemCount = item.Count;
  _itemCountText = item.ItemCountText();
}
}  // namespace Live
