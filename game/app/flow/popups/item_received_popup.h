// Shows items that the player has received: one item large, several as a row with a place for each kind.
//
//   popup->Open(ItemReceiveMode::Present, items, [this] { ShowPresents(); });
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/config/item_data_simple.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
enum class ItemReceiveMode { Present = 1, Reward };
NAMES(ItemReceiveMode, Present, Reward)

class ReceivedItemCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(ReceivedItemCell, VX_ScrollViewCellBase, picture, count, kind)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Text> count, kind;
};
class ReceivedItemRow : public VX::VX_ScrollViewBase<ReceivedItemCell, ItemDataSimple> {
  FIELDS_OF(ReceivedItemRow, VX_ScrollViewBase)

  void SetTheContents(ReceivedItemCell& cell, int, const ItemDataSimple& items) override;
  float RowLength(int row) override;
};

class ItemReceivedPopup : public LIVE_PopupBase {
  FIELDS_OF(ItemReceivedPopup, LIVE_PopupBase, titleText_, subTitleText_, single_, itemIcon_, itemText_, multiple_,
            row_, ok_, yes_, no_)

 public:
  std::vector<ItemDataSimple> dataList;  // several items: one for each kind, with their number
  bool IsSetUped = false;

  // The dialog has two buttons if there is a second callback.
  using LIVE_PopupBase::Open;
  void Open(ItemReceiveMode mode, const std::vector<ItemDataSimple>& items, std::function<void()> yes = nullptr,
            std::function<void()> no = nullptr);
  // The first item of a kind stands for all of them.
  static std::vector<ItemDataSimple> GetGroupedItemDataSimple(const std::vector<ItemDataSimple>& items);
  void OnBackKey() override { Answer(no_->Object()->IsActive() ? onNo_ : onYes_); }

 protected:
  void OnAwake() override;

 private:
  void Answer(std::function<void()> action);

  Ref<Text> titleText_, subTitleText_;
  Ref<GameObject> single_, multiple_;
  Ref<VX::VX_ImageCustom> itemIcon_;
  Ref<Text> itemText_;
  Ref<ReceivedItemRow> row_;
  Ref<Button> ok_, yes_, no_;
  std::function<void()> onYes_, onNo_;
};
}  // namespace Live
