// Items for screens. The ItemType of an item determines its master table and its maximum number.
//
//   count->text = item.ItemCountText();
//   name->text = ItemUtility::ToMatchedItemText({reward.RewardType, reward.RewardId, reward.RewardCount});
#pragma once

#include <variant>

#include "game/api/records/data/presents.h"
#include "game/data/config/item_data_simple.h"
#include "game/data/session/player_data.h"

namespace Live {
struct MasterCard;
struct MasterEvolveMaterial;
struct MasterItem;
struct MasterMusic;
struct MasterStrengthenItem;
struct MasterTitle;

namespace ItemUtility {
// The item's row in its master table. It is empty for money, and for items without a row.
using Row = std::variant<std::monostate, const MasterItem*, const MasterStrengthenItem*, const MasterEvolveMaterial*,
                         const MasterTitle*, const MasterCostume*, const MasterMusic*, const MasterCard*>;
Row FetchRelevantMasterData(ItemType type, int itemId);
}  // namespace ItemUtility

struct ItemData {
  const Live::ItemType ItemType;
  const int ItemId, Count;
  int UseCount = 0;  // the number that the player has chosen on a screen

  ItemData(Live::ItemType type, int itemId, int count) : ItemType(type), ItemId(itemId), Count(count) {}
  operator ItemDataSimple() const { return {ItemType, ItemId, Count}; }

  template <class T> const T* Master() const {
    const ItemUtility::Row row = ItemUtility::FetchRelevantMasterData(ItemType, ItemId);
    const auto found = std::get_if<const T*>(&row);
    return found ? *found : nullptr;
  }
  int MaxStackCount() const;  // the maximum number that the player can have
  int SortNum() const;
  AttributeType Attribute() const;
  std::string ItemName() const;        // "Cake ×3"
  std::string SimpleItemName() const;  // "Cake"
  std::string ItemDescription() const;
  std::string ItemCountText() const;  // " 3 pieces"
  std::string ItemUseCountText() const;
};

namespace ItemUtility {
ItemData GetPlayerItem(ItemType type, int itemId);  // its Count is the number that the player has

// The stamina that UseCount items restore.
int GetStaminaRecoverValue(const ItemData& item);
int GetStaminaRecoverValue(const ItemDataList& items);

std::vector<ItemDataSimple> ConvertItemDataList(const std::vector<Api::PlayerPresent>& presents);

// The text for an item that is missing in its master table. It helps developers to find the item.
std::string ErrorText(const ItemDataSimple& item);
std::string UnitOf(ItemType type);                          // "pieces"; empty for many types
std::string GetItemCountText(ItemType type, int count);     // " 3 pieces"
std::string ToGeneralItemText(const ItemDataSimple& item);  // with the name of its type: "Stamina drink 3 pieces"
std::string ToOneItemText(const ItemDataSimple& item);      // "Cake"
std::string ToMultipleItemText(const ItemDataSimple& item, bool isHighlightItemCount);  // true: with a red number
inline std::string ToMatchedItemText(const ItemDataSimple& item) { return ToMultipleItemText(item, false); }
}  // namespace ItemUtility
}  // namespace Live
