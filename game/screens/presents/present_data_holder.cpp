#include "game/screens/presents/present_data_holder.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/app/flow/popups/item_received_popup.h"
#include "game/data/player/item_data.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(PresentDataHolder)

Task PresentDataHolder::RefreshPresentListData() {
  if (DataMode == PresentDataMode::History)
    co_return co_await ApiCallManager::Instance()->PresentLog([this](const Api::ResponsePresentLog& answer) {
      history_.clear();
      if (answer.PresentList)
        for (const Api::PlayerPresentLog& log : *answer.PresentList) history_.push_back(ReceivedPresent(log));
    });
  if (isKnown_) co_return;
  co_await ApiCallManager::Instance()->PresentList([this](const Api::ResponsePresentList& answer) {
    box_ = answer.PresentList.value_or(std::vector<Api::PlayerPresent>());
    isKnown_ = true;
  });
}
void PresentDataHolder::SetUpData() {
  dataList_ = DataMode == PresentDataMode::History ? history_ : filterData().Choose(box_);
}
int PresentDataHolder::GetTabItemCount(const std::set<int>& itemTypes) const {
  return DataMode == PresentDataMode::History ? int(history_.size())
                                              : int(PresentFilter{.itemTypes = itemTypes}.Choose(box_).size());
}

static constexpr int kNoRoom = 1, kExpired = 2;  // why the server has refused a present

Task PresentDataHolder::ReceivePresent(std::vector<int> presentIds) {
  received_.clear();
  refusals_.clear();
  lacksCardRoom_ = false;
  if (presentIds.empty()) co_return;
  ClearApiCache();
  co_await ApiCallManager::Instance()->PresentReceiveAll(
      presentIds, [this](const Api::ResponsePresentReceiveAll& answer) {
        if (!answer.PresentReceivedList) return;
        for (const auto& [id, outcome] : *answer.PresentReceivedList) {
          const auto present = std::ranges::find(box_, id, &Api::PlayerPresent::PresentId);
          if (present == box_.end()) continue;
          lacksCardRoom_ |= outcome == kNoRoom && present->ItemType == int(ItemType::Card);
          if (outcome) {
            refused_.insert(id);
            refusals_.insert(outcome);
            continue;
          }
          received_.push_back(*present);
          box_.erase(present);
        }
      });
}
std::vector<int> PresentDataHolder::GetCurrentPagePresentIds(int maxCount) const {
  std::vector<int> ids;
  for (const bool wasRefused : {false, true})
    for (const Api::PlayerPresent& present : dataList_)
      if (int(ids.size()) < maxCount && refused_.contains(present.PresentId) == wasRefused)
        ids.push_back(present.PresentId);
  return ids;
}
PresentReceiveErrorType PresentDataHolder::GetErrorType() const {
  using enum PresentReceiveErrorType;
  if (refusals_.empty()) return None;
  if (!refusals_.contains(kExpired)) return CapacityOver;
  return refusals_.size() > 1 ? BothOver : TimeOver;
}
Task PresentDataHolder::OpenReceivePopup() {
  if (received_.empty()) co_return;
  Answer<> closed;
  VX::VX_UI_PopupManager::CreateOncePopup<ItemReceivedPopup>("dialogs/received")
      ->Open(ItemReceiveMode::Present, ItemUtility::ConvertItemDataList(received_), closed);
  co_await closed;
}
}  // namespace Live
