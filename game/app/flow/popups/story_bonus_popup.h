// What the player gets for reading a story for the first time.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/config/item_data_simple.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CommonStoryBonusPopup : public LIVE_PopupBase {
  FIELDS_OF(CommonStoryBonusPopup, LIVE_PopupBase, itemImage_, itemText_)

 public:
  using LIVE_PopupBase::Open;
  void Open(const ItemDataSimple& item);

 private:
  Ref<VX::VX_ImageCustom> itemImage_;
  Ref<Text> itemText_;
};
}  // namespace Live
