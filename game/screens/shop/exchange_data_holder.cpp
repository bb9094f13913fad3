#include "game/screens/shop/exchange_data_holder.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/data/master/queries/items.h"
#include "game/data/session/server_clock.h"

namespace Live {
REGISTER(ExchangeDataholder)

Task ExchangeDataholder::RefreshDataList() {
  const int64_t now = ServerClock::CurrentTimeNum();
  const bool isOld =
      std::ranges::any_of(used_, [=](const auto& one) { return one.ExpireTime && one.ExpireTime <= now; });
  if (!isKnown_ || isOld)
    co_await ApiCallManager::Instance()->ExchangeStatus([this](const Api::ResponseExchangeStatus& answer) {
      used_ = answer.ExchangeCountList.value_or(std::vector<Api::ExchangeCountLimit>());
      isKnown_ = true;
    });
  FilterData();
}
void ExchangeDataholder::FilterData() {
  dataList_ = ExchangeUtility::Offers(exchangeMode, used_, ServerClock::CurrentTimeNum());
}

void ExchangeDataholder::OpenExchangePop(int index) {
  if (index < 0 || size_t(index) >= dataList_.size()) return;
  selectedData = dataList_[size_t(index)];
  Selected();
}
Task ExchangeDataholder::Exchange() {
  isPaid_ = false;
  if (!selectedData || selectedData->FeatureExchangeCount < 1) co_return;
  ClearApiCache();
  co_await ApiCallManager::Instance()->ExchangeExchange(
      *selectedData->masterExchange, selectedData->FeatureExchangeCount,
      [this](const Api::ResponseExchangeExchange&) { isPaid_ = true; });
}
}  // namespace Live
