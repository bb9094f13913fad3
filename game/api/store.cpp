#include "game/api/store.h"

#include "game/api/api_call_manager.h"
#include "game/api/records/shop/purchase.h"
#include "game/data/session/data_manager.h"

namespace Live {
namespace {
struct TestStore final : Store {
  Task FetchPrices(std::function<void(std::vector<Api::StorePrice>)> told) override {
    return ApiCallManager::Instance()->TestStorePrices(int(DataManager::Instance()->Language()),
                                                       [=](const auto& answer) { told(answer.PriceList); });
  }
  Task Buy(std::string productId, std::function<void(std::string)> paid) override {
    return ApiCallManager::Instance()->TestStoreBuy(productId, [=](const auto& answer) { paid(answer.Receipt); });
  }
  Task FetchReceipts(std::function<void(std::vector<std::string>)> found) override {
    return ApiCallManager::Instance()->TestStoreReceipts([=](const auto& answer) { found(answer.ReceiptList); });
  }
};
}  // namespace

Store& Store::Instance() {
  static TestStore store;
  return store;
}

Task DeliverPurchases() {
  Answer<std::vector<std::string>> receipts;
  co_await Store::Instance().FetchReceipts(receipts);
  if (!receipts.IsOver()) co_return;
  for (const std::string& receipt : receipts.Result()) co_await ApiCallManager::Instance()->PurchaseReceipt(receipt);
}
}  // namespace Live
