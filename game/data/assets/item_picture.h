/*
 * Shows the picture of an item by using its type and id as the two keys of item_m; the count plays
 * no part.
 */
#pragma once

#include "game/data/assets/image_utility.h"
#include "game/data/config/item_data_simple.h"

namespace Live {
inline void ShowItem(const Ref<VX::VX_ImageCustom>& picture, const ItemDataSimple& item) {
  ImageUtility::LoadAsset(picture, ImageUtility::ImageType::item_m, {int(item.itemType), item.itemId});
}
}  // namespace Live
