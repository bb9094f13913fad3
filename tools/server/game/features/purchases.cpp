// Packs of stones, and the store that sells them. It only plays: nobody pays anything.
#include "game/api/records/shop/purchase.h"

#include "engine/cipher.h"
#include "game/api/records/shop/test_store.h"
#include "tools/server/game/endpoints.h"

namespace server {
namespace {
struct Product {
  std::string_view id, price, japanesePrice;
  int paid, free;
  bool isDoubled;  // gives as many again when it is bought for the first time
};
constexpr Product products[] = {{"stones_60", "NT$33", "¥120", 60, 0, false},
                                {"stones_320", "NT$170", "¥650", 320, 20, false},
                                {"stones_680", "NT$330", "¥1,200", 680, 80, true},
                                {"stones_1480", "NT$670", "¥2,400", 1480, 280, true},
                                {"stones_3000", "NT$1,290", "¥4,600", 3000, 700, true}};

// ---- the store

struct Purchase {
  int Number = 0;
  std::string ProductId, Receipt;
  int IsDelivered = 0;
  FIELDS(Purchase, Number, ProductId, Receipt, IsDelivered)
};

ResponseTestStorePrices Prices(Player&, const RequestTestStorePrices& request) {
  ResponseTestStorePrices answer;
  for (const Product& product : products)
    answer.PriceList.push_back(
        {std::string(product.id), std::string(request.Language == 0 ? product.japanesePrice : product.price)});
  return answer;
}
ResponseTestStoreBuy Buy(Player& player, const RequestTestStoreBuy& request) {
  constexpr int kWaiting = 100;
  Check(std::ranges::count(products, request.ProductId, &Product::id) &&
        std::ranges::count(player.All<Purchase>(), 0, &Purchase::IsDelivered) < kWaiting);
  Purchase& purchase = player.Change<Purchase>(int(player.All<Purchase>().size()) + 1);
  purchase.ProductId = request.ProductId;
  purchase.Receipt = Cipher::ToHex(Cipher::Random(16));
  player.hasPaid = true;
  return {.Receipt = purchase.Receipt};
}
ResponseTestStoreReceipts Receipts(Player& player, const RequestTestStoreReceipts&) {
  ResponseTestStoreReceipts answer;
  for (const Purchase& purchase : player.All<Purchase>())
    if (!purchase.IsDelivered) answer.ReceiptList.push_back(purchase.Receipt);
  return answer;
}

// ---- the game

int FirstGift(Player& player, const Product& product) {
  const auto isOld = [&](const Purchase& one) { return one.IsDelivered && one.ProductId == product.id; };
  return product.isDoubled && std::ranges::none_of(player.All<Purchase>(), isOld) ? product.paid : 0;
}
std::vector<CoinPack> PacksFor(Player& player) {
  std::vector<CoinPack> packs;
  for (const Product& product : products)
    packs.push_back({std::string(product.id), product.paid, product.free, FirstGift(player, product)});
  return packs;
}
ResponsePurchasePacks Packs(Player& player, const RequestPurchasePacks&) { return {.CoinPackList = PacksFor(player)}; }

ResponsePurchaseReceipt Deliver(Player& player, const RequestPurchaseReceipt& request) {
  const auto& all = player.All<Purchase>();
  const auto purchase = std::ranges::find(all, request.Receipt, &Purchase::Receipt);
  Check(purchase != all.end());
  if (!(*purchase).IsDelivered) {
    const Product& product = *std::ranges::find(products, (*purchase).ProductId, &Product::id);
    const int free = product.free + FirstGift(player, product);
    player.GiveBought({ItemType::PaidMoney, 1, product.paid});
    if (free) player.GiveBought({ItemType::PaidMoneyFree, 1, free});
    player.Change<Purchase>((*purchase).Number).IsDelivered = 1;
  }
  return {.CoinPackList = PacksFor(player)};
}

const Endpoints endpoints(Prices, Buy, Receipts, Packs, Deliver);
}  // namespace
}  // namespace server
