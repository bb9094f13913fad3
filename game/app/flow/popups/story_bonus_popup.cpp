#include "game/app/flow/popups/story_bonus_popup.h"

#include "game/data/assets/image_utility.h"
#include "game/data/player/item_data.h"

namespace Live {
REGISTER(CommonStoryBonusPopup)

void CommonStoryBonusPopup::Open(const ItemDataSimple& item, const std::string& title, const std::string& reason) {
  title_->text = title;
  reason_->text = reason;
  ImageUtility::LoadAsset(itemImage_, ImageUtility::ImageType::item_m, {int(item.itemType), item.itemId});
  itemText_->text = ItemUtility::ToMatchedItemText(item);
  Open();
}
}  // namespace Live
