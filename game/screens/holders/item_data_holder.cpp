#include "game/screens/holders/item_data_holder.h"

#include <algorithm>

#include "game/data/session/data_manager.h"

namespace Live {
REGISTER(ItemDataHolder)

void ItemDataHolder::SetUpData(ItemDataList items) {
  dataList = std::move(items);
  totalSelectedItemCount = 0;
}
void ItemDataHolder::SetUpData(const std::vector<int>& itemTypes, bool isUseItemInitialize, bool isUseCountNot0,
                               bool isOwnCountNot0) {
  dataList = DataManager::Instance()->PlayerData.ItemList();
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
}  // namespace Live
