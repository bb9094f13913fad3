#include "game/screens/shop/item_data_holder.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"

namespace Live {
REGISTER(ItemDataHolder)

void ItemDataHolder::SetUpData(ItemDataList items) {
  dataList = std::move(items);
  std::erase_if(dataList, [](const auto& item) { return !Assert(item, "an entry of the list is no item"); });
  totalSelectedItemCount = 0;
}
void ItemDataHolder::SetUpData(const std::vector<int>& itemTypes, bool isUseItemInitialize, bool isUseCountNot0,
                               bool isOwnCountNot0) {
  dataList = Player().ItemList();
  if (isUseItemInitialize)
    for (const auto& item : dataList) item->UseCount = 0;
  if (itemTypes.empty()) return;
  std::erase_if(dataList, [&](const std::shared_ptr<ItemData>& item) {
    return !std::ranges::count(itemTypes, int(item->ItemType)) || (isUseCountNot0 && item->UseCount < 1) ||
           (isOwnCountNot0 && item->Count < 1);
  });
}
void ItemDataHolder::ChangeUseCount(ItemData& item, int by) {
  const int before = std::exchange(item.UseCount, Clamp(item.UseCount + by, 0, item.Count));
  totalSelectedItemCount = std::max(totalSelectedItemCount + item.UseCount - before, 0);
}
void ItemDataHolder::ClearUseCount() {
  for (const auto& item : dataList) item->UseCount = 0;
  totalSelectedItemCount = 0;
}

// ---- actions of state machines. An index without an item changes nothing

using Items = std::vector<std::shared_ptr<ItemData>>;

static std::shared_ptr<ItemData> ItemAt(const OwnerObject& holder, int index) {
  const Items& items = holder.Get<ItemDataHolder>()->dataList;
  return index >= 0 && size_t(index) < items.size() ? items[size_t(index)] : nullptr;
}

ACTION(LIVE_ItemDataHolderActions_SetUpData, OwnerObject DataHolder, const Items& DataArray) {
  DataHolder.Get<ItemDataHolder>()->SetUpData(DataArray);
}
ACTION(LIVE_ItemDataHolderActions_SetUpDataByType, OwnerObject DataHolder, const std::vector<int>& ItemTypes,
       bool isUseItemInitialize, bool IsUseCountNot0, bool IsOwnCountNot0) {
  DataHolder.Get<ItemDataHolder>()->SetUpData(ItemTypes, isUseItemInitialize, IsUseCountNot0, IsOwnCountNot0);
}
ACTION(LIVE_ItemDataHolderActions_GetNowDatas, OwnerObject DataHolder, bool IsUseCountNot0, Items& ItemDataArray) {
  ItemDataArray = DataHolder.Get<ItemDataHolder>()->dataList;
  if (IsUseCountNot0) std::erase_if(ItemDataArray, [](const auto& item) { return item->UseCount < 1; });
}
ACTION(LIVE_ItemDataHolderActions_GetDataCount, OwnerObject DataHolder, int& DataCount) {
  DataCount = int(DataHolder.Get<ItemDataHolder>()->dataList.size());
}
ACTION(LIVE_ItemDataHolderActions_GetDataByIndex, OwnerObject DataHolder, int DataIndex, int& ItemId, int& Count,
       int& UseCount, int& ItemType, std::string& ItemName, std::string& OneItemName, std::string& ItemDescription,
       std::string& ItemCountText, std::string& ItemUseCountText) {
  const std::shared_ptr<ItemData> item = ItemAt(DataHolder, DataIndex);
  if (!item) return;
  ItemId = item->ItemId;
  Count = item->Count;
  UseCount = item->UseCount;
  ItemType = int(item->ItemType);
  ItemName = item->ItemName();
  OneItemName = item->SimpleItemName();
  ItemDescription = item->ItemDescription();
  ItemCountText = item->ItemCountText();
  ItemUseCountText = item->ItemUseCountText();
}
ACTION(LIVE_ItemDataHolderActions_UseItemCountCalc, OwnerObject DataHolder, int DataIndex, int AddCount) {
  if (const auto item = ItemAt(DataHolder, DataIndex))
    DataHolder.Get<ItemDataHolder>()->ChangeUseCount(*item, AddCount);
}
ACTION(LIVE_ItemDataHolderActions_GetCurrentSelectedItemCount, OwnerObject DataHolder, int& ItemCount) {
  ItemCount = DataHolder.Get<ItemDataHolder>()->totalSelectedItemCount;
}
ACTION(LIVE_ItemDataHolderActions_ClearUseCount, OwnerObject DataHolder) {
  DataHolder.Get<ItemDataHolder>()->ClearUseCount();
}
// With the chosen items the player can have more stamina than usual.
ACTION(LIVE_ItemDataHolderActions_GetRecoverStaminaData, OwnerObject DataHolder, int& NowStamina, int& RecoverStamina,
       int& RecoveredStamina) {
  RecoverStamina = ItemUtility::GetStaminaRecoverValue(DataHolder.Get<ItemDataHolder>()->dataList);
  NowStamina = DataManager::Instance()->PlayerStamina();
  RecoveredStamina = NowStamina + RecoverStamina;
}
}  // namespace Live
