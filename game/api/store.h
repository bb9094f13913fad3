// The store of the platform, where players pay with money. Here it is one that only plays, with the game server behind
// it.
//
//   co_await Store::Instance().Buy(product, receipt);  // Answer<std::string> receipt
//   if (receipt.IsOver()) co_await ApiCallManager::Instance()->PurchaseReceipt(receipt.Result());
#pragma once

#include "engine/task.h"
#include "game/api/records/shop/test_store.h"
#include "game/framework/words.h"

namespace Live {
class Store {
 public:
  static Store& Instance();
  virtual ~Store() = default;
  virtual Task FetchPrices(std::function<void(std::vector<Api::StorePrice>)> told) = 0;
  // Not called when the player does not pay. The receipt is for the game server.
  virtual Task Buy(std::string productId, std::function<void(std::string receipt)> paid) = 0;
  // Of purchases for which the player has got nothing yet.
  virtual Task FetchReceipts(std::function<void(std::vector<std::string>)> found) = 0;
};

// Gives the player items that he has paid for, in case that the program ended too early.
Task DeliverPurchases();
}  // namespace Live
