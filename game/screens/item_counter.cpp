#include "game/screens/item_counter.h"

#include "game/data/assets/image_utility.h"

namespace Live {
REGISTER(ItemCounter)

void ItemCounter::Awake() {
  minus_->onCount.Add(this, [this] { Changed(-1); });
  plus_->onCount.Add(this, [this] { Changed(1); });
}
void ItemCounter::Show(const ItemData& item, bool hasRoom) {
  if (std::exchange(shownId_, item.ItemId) != item.ItemId) {
    ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::item_m, {int(item.ItemType), item.ItemId});
    name_->text = item.SimpleItemName();
  }
  held_->values = {std::to_string(item.Count)};
  held_->Say();
  count_->value = item.UseCount;
  minus_->isUsable = item.UseCount > 0;
  plus_->isUsable = hasRoom && item.UseCount < item.Count;
}
}  // namespace Live
