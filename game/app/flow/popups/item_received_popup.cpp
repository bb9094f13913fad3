#include "game/app/flow/popups/item_received_popup.h"

#include <cmath>
#include <map>

#include "engine/machine.h"
#include "game/data/assets/item_picture.h"
#include "game/data/config/game_const.h"
#include "game/data/master/master_text.h"
#include "game/data/player/item_data.h"

namespace Live {
REGISTER(ReceivedItemCell)
REGISTER(ReceivedItemRow)
REGISTER(ItemReceivedPopup)

void ReceivedItemRow::SetTheContents(ReceivedItemCell& cell, int, const ItemDataSimple& items) {
  ShowItem(cell.picture, items);
  cell.count->text = Format("×{0:N0}", items.itemCount);
  const std::string_view kind = GameConst::GetItemGeneralTermWrdId(items.itemType);
  cell.kind->text = kind.empty() ? "" : TextOf(std::string(kind));
}

// When not all of them fit, half of one at the edge shows that there are more.
float ReceivedItemRow::RowLength(int row) {
  const float one = VX_ScrollViewBase::RowLength(row), seen = std::floor(Object()->size.x / one);
  return float(DataSortList().size()) > seen ? Object()->size.x / (seen + 0.5f) : one;
}

std::vector<ItemDataSimple> ItemReceivedPopup::GetGroupedItemDataSimple(const std::vector<ItemDataSimple>& items) {
  std::map<ItemType, ItemDataSimple> kinds;
  for (const ItemDataSimple& item : items) {
    const auto [kind, isNew] = kinds.try_emplace(item.itemType, item);
    if (!isNew) kind->second.itemCount += item.itemCount;
  }
  std::vector<ItemDataSimple> grouped;
  for (const auto& [type, sum] : kinds) grouped.push_back(sum);
  return grouped;
}

void ItemReceivedPopup::OnAwake() {
  LIVE_PopupBase::OnAwake();
  for (const Ref<Button>& button : {ok_, yes_}) button->Clicked.Add(this, [this] { Answer(onYes_); });
  no_->Clicked.Add(this, [this] { Answer(onNo_); });
}
void ItemReceivedPopup::Open(ItemReceiveMode mode, const std::vector<ItemDataSimple>& items, std::function<void()> yes,
                             std::function<void()> no) {
  const bool isReward = mode == ItemReceiveMode::Reward, isSingle = items.size() < 2;
  titleText_->text = TextOf(isReward ? "WRD80002076" : "WRD80002075");
  subTitleText_->text = TextOf(isReward ? "WRD80002078" : "WRD80002077");
  dataList = isSingle ? items : GetGroupedItemDataSimple(items);
  single_->SetActive(isSingle);
  multiple_->SetActive(!isSingle);
  constexpr float singleWidth = 600, rowWidth = 704;
  Contents()->size.x = isSingle ? singleWidth : rowWidth;
  if (!isSingle) {
    const float most = row_->Object()->size.x;  // a short row stands in the middle
    row_->Object()->size.x = std::min(most, float(dataList.size()) * row_->CellContainPaddingSize().x);
    row_->Activate(dataList);
  } else if (!items.empty()) {
    ShowItem(itemIcon_, items.front());
    itemText_->text = ItemUtility::ToMatchedItemText(items.front());
  }
  ok_->Object()->SetActive(!no);
  for (const Ref<Button>& button : {yes_, no_}) button->Object()->SetActive(bool(no));
  onYes_ = std::move(yes);
  onNo_ = std::move(no);
  IsSetUped = true;
  Open();
}
void ItemReceivedPopup::Answer(std::function<void()> action) {
  if (CurrentState() != PopupState::Active) return;
  Close();
  if (action) action();
}

// ---- for machines

using Items = std::vector<std::shared_ptr<ItemDataSimple>>;

// Finishes when the popup knows its items.
STAYING_ACTION(LIVE_ItemReceivePopupActions_SetUpData, OwnerObject DataHolder) {
  StartTask([](Ref<LIVE_ItemReceivePopupActions_SetUpData> me, Ref<ItemReceivedPopup> popup) -> Task {
    co_await Until([popup] { return popup->IsSetUped; });
    me->Finish();
  }(this, DataHolder.Get<ItemReceivedPopup>()));
}
ACTION(LIVE_ItemReceivePopupActions_GetNowDatas, OwnerObject DataHolder, Items& ItemDataArray) {
  ItemDataArray.clear();
  for (const ItemDataSimple& item : DataHolder.Get<ItemReceivedPopup>()->dataList)
    ItemDataArray.push_back(std::make_shared<ItemDataSimple>(item));
}
ACTION(LIVE_ItemReceivePopupActions_GetDataCount, OwnerObject DataHolder, int& DataCount) {
  DataCount = int(DataHolder.Get<ItemReceivedPopup>()->dataList.size());
}
ACTION(LIVE_ItemReceivePopupActions_GetDataByIndex, OwnerObject DataHolder, int DataIndex,
       std::string& ItemReceiveText) {
  const std::vector<ItemDataSimple>& items = DataHolder.Get<ItemReceivedPopup>()->dataList;
  if (DataIndex >= 0 && size_t(DataIndex) < items.size())
    ItemReceiveText = ItemUtility::ToGeneralItemText(items[size_t(DataIndex)]);
}
}  // namespace Live
