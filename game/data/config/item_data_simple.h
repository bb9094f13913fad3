// A number of items of one type, as a price or a reward.
#pragma once

#include "engine/format.h"
#include "game/data/config/game_enums.h"

namespace Live {
namespace ItemUtility {
// The meaning of a reward's number if a table has only one besides the type: an id or a count.
enum class ItemIdUsage { Invalid, Num, SearchId };
constexpr ItemIdUsage CheckUsageItemId(ItemType type) {
  using enum ItemType;
  switch (type) {
    case NONE:
    case StaminaRecovery:
    case Title: return ItemIdUsage::Invalid;
    case Strengthen:
    case EvolveMaterial:
    case Costume:
    case Music:
    case Card: return ItemIdUsage::SearchId;
    default: return type > NONE && type <= Story ? ItemIdUsage::Num : ItemIdUsage::Invalid;
  }
}
// Items like money, which have no row in a table.
constexpr bool IsNonDefinedMasterItemType(ItemType type) {
  using enum ItemType;
  return type == PaidMoneyFree || type == PaidMoney || type == Money || type == FriendPoint || type == SecondMoney ||
         type == Story;
}
constexpr bool IsStaminaRecoverItem(ItemType type) {
  return type == ItemType::MaxStaminaRecovery || type == ItemType::StaminaRecovery;
}
}  // namespace ItemUtility

struct ItemDataSimple {
  ItemType itemType = ItemType::NONE;
  int itemId = 0, itemCount = 0;

  constexpr ItemDataSimple() = default;
  constexpr ItemDataSimple(ItemType type, int id, int count) : itemType(type), itemId(id), itemCount(count) {}
  constexpr ItemDataSimple(ItemType type, int idOrCount) : itemType(type), itemId(1), itemCount(1) {
    const ItemUtility::ItemIdUsage usage = ItemUtility::CheckUsageItemId(type);
    if (usage == ItemUtility::ItemIdUsage::SearchId) itemId = idOrCount;
    if (usage == ItemUtility::ItemIdUsage::Num) itemCount = idOrCount;
  }
  std::string ToString() const {
    return engine::Format("[ItemType]:{0}, [itemId]:{1}, [itemCount]:{2}", engine::NameOf(itemType), itemId, itemCount);
  }
};
}  // namespace Live
