// Items as screens show them. ItemType decides which master table describes an item, and what limits its number.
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
// The row of the table in which the item stands; none for money, and when it is missing.
using Row = std::variant<std::monostate, const MasterItem*, const MasterStrengthenItem*, const MasterEvolveMaterial*,
                         const MasterTitle*, const MasterCostume*, const MasterMusic*, const MasterCard*>;
Row FetchRelevantMasterData(ItemType type, int itemId);
}  // namespace ItemUtility

struct ItemData {
  const Live::ItemType ItemType;
  const int ItemId, Count;
  int UseCount = 0;  // of them, as chosen on a screen

  ItemData(Live::ItemType type, int itemId, int count) : ItemType(type), ItemId(itemId), Count(count) {}
  operator ItemDataSimple() const { return {ItemType, ItemId, Count}; }

  template <class T> const T* Master() const {
    const ItemUtility::Row row = ItemUtility::FetchRelevantMasterData(ItemType, ItemId);
    const auto found = std::get_if<const T*>(&row);
    return found ? *found : nullptr;
  }
  int MaxStackCount() const;  // that the player can hold
  int SortNum() const;
  AttributeType Attribute() const;
  std::string ItemName() const;  // "Cake 3 pieces"
  std::string SimpleItemName() const;
  std::string ItemDescription() const;
  std::string ItemCountText() const;
  std::string ItemUseCountText() const;
};

namespace ItemUtility {
ItemData GetPlayerItem(ItemType type, int itemId);  // as many as the player has

// What the used ones give back.
int GetStaminaRecoverValue(const ItemData& item);
int GetStaminaRecoverValue(const ItemDataList& items);

std::vector<ItemDataSimple> ConvertItemDataList(const std::vector<Api::PlayerPresent>& presents);

// An item without a row gives a text that names it for developers.
std::string ErrorText(const ItemDataSimple& item);
std::string GetItemCountText(ItemType type, int count);     // " 3 pieces"
std::string ToGeneralItemText(const ItemDataSimple& item);  // its kind: "Stamina drink 3 pieces"
std::string ToOneItemText(const ItemDataSimple& item);      // "Cake"
std::string ToMultipleItemText(const ItemDataSimple& item, bool isHighlightItemCount);  // the number can be red
inline std::string ToMatchedItemText(const ItemDataSimple& item) { return ToMultipleItemText(item, false); }
}  // namespace ItemUtility
}  // namespace Live
