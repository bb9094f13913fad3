#include "game/screens/shop/exchange_data_holder.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/data/master/queries/items.h"
#include "game/data/session/server_clock.h"
#include "game/ui/core_logic.h"

namespace Live {
REGISTER(ExchangeDataholder)

Task ExchangeDataholder::RefreshDataList() {
  if (!isKnown_)
    co_await ApiCallManager::Instance()->ExchangeStatus([this](const Api::ResponseExchangeStatus& answer) {
      used_ = answer.ExchangeCountList.value_or(std::vector<Api::ExchangeCountLimit>());
      isKnown_ = true;
    });
  FilterData();
}
void ExchangeDataholder::FilterData() {
  dataList_ = ExchangeUtility::Offers(exchangeMode(), used_, ServerClock::CurrentTimeNum());
}

void ExchangeDataholder::OpenExchangePop(int index) {
  if (index < 0 || size_t(index) >= dataList_.size()) return;
  selectedData = dataList_[size_t(index)];
  const Ref<Machine>& popup = exchangeMode() == ExchangeMode::Card ? popupCardExchangeFsm : popupItemExchangeFsm;
  if (popup) popup->Set("DataIndex", index);
  VX::CoreLogic::BroadcastEventToTarget(popup, "OpenPop");
  Selected();
}
void ExchangeDataholder::OpenReceivedPop() {
  if (!isPaid_) return;
  VX::CoreLogic::BroadcastEventToTarget(
      exchangeMode() == ExchangeMode::Card ? popupCardReceivedFsm : popupItemReceivedFsm, "OpenPop");
  Received();
}
int ExchangeDataholder::Plan(const ExchangeData& offer, int times) {
  const int possible = offer.Possible(times);
  const auto plan = [&](ExchangeData& one) {
    if (one.masterExchange == offer.masterExchange) one.FeatureExchangeCount = possible;
  };
  std::ranges::for_each(dataList_, plan);
  if (selectedData) plan(*selectedData);
  return possible;
}
Task ExchangeDataholder::Exchange() {
  isPaid_ = false;
  if (!Assert(selectedData && selectedData->FeatureExchangeCount > 0, "no exchange is planned")) co_return;
  ClearApiCache();
  co_await ApiCallManager::Instance()->ExchangeExchange(
      *selectedData->masterExchange, selectedData->FeatureExchangeCount,
      [this](const Api::ResponseExchangeExchange&) { isPaid_ = true; });
}
}  // namespace Live
