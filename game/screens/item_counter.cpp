#include "game/screens/item_counter.h"

#include "game/data/assets/image_utility.h"

namespace Live {
REGISTER(ItemCounter)

void ItemCounter::Awake() {
  for (const auto& [button, way] : {std::pair(minus_, -1), {plus_, 1}}) {
    button->Clicked.Add(this, [=, this] { Changed(way); });
    button->onLongPress.Add(this, [=, this] { Count(way); });
    button->onPushRelease.Add(this, [this] { counting_.Stop(); });
  }
}
void ItemCounter::Count(int way) {
  counting_.Stop();
  counting_ = StartTask([=, this]() -> Task {
    for (;;) {
      Changed(way);
      co_await Seconds(0.05f);
    }
  });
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
