// The reward for reading a story for the first time, or a whole chapter.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/config/item_data_simple.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CommonStoryBonusPopup : public LIVE_PopupBase {
  FIELDS_OF(CommonStoryBonusPopup, LIVE_PopupBase, title_, reason_, itemImage_, itemText_)

 public:
  using LIVE_PopupBase::Open;
  void Open(const ItemDataSimple& item, const std::string& title, const std::string& reason);

 private:
  Ref<Text> title_, reason_;
  Ref<VX::VX_ImageCustom> itemImage_;
  Ref<Text> itemText_;
};
}  // namespace Live
