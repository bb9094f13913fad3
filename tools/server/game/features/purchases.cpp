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

const Product& ProductOf(const Purchase& purchase) {
  return *std::ranges::find(products, purchase.ProductId, &Product::id);
}
int FirstGift(Player& player, const Product& product) {
  const auto isOld = [&](const Purchase& one) { return one.IsDelivered && one.ProductId == product.id; };
  return product.isDoubled && std::ranges::none_of(player.All<Purchase>(), isOld) ? product.paid : 0;
}

// Beside what the player has bought and not got yet. In the present box bought stones do not expire.
bool HasRoomFor(Player& player, const Product& product) {
  int paid = product.paid, free = product.free + FirstGift(player, product);
  for (const Purchase& one : player.All<Purchase>())
    if (!one.IsDelivered) paid += ProductOf(one).paid, free += ProductOf(one).free;
  for (const PlayerPresent& one : player.All<PlayerPresent>())
    if (!one.ExpireTime) (one.ItemType == int(ItemType::PaidMoney) ? paid : free) += one.ItemCount;
  return player.HasRoomFor({ItemType::PaidMoney, 1, paid}) && player.HasRoomFor({ItemType::PaidMoneyFree, 1, free});
}

ResponseTestStorePrices Prices(Player&, const RequestTestStorePrices& request) {
  ResponseTestStorePrices answer;
  for (const Product& product : products)
    answer.PriceList.push_back(
        {std::string(product.id), std::string(request.Language == 0 ? product.japanesePrice : product.price)});
  return answer;
}
ResponseTestStoreBuy Buy(Player& player, const RequestTestStoreBuy& request) {
  constexpr int kWaiting = 100;
  const auto& all = player.All<Purchase>();
  const auto product = std::ranges::find(products, request.ProductId, &Product::id);
  Check(product != std::end(products) && std::ranges::count(all, 0, &Purchase::IsDelivered) < kWaiting);
  Check(HasRoomFor(player, *product), Error::NoRoomForItem);
  Purchase& purchase = player.Change<Purchase>(all.size() ? (*std::prev(all.end())).Number + 1 : 1);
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

std::vector<CoinPack> PacksFor(Player& player) {
  std::vector<CoinPack> packs;
  for (const Product& product : products)
    packs.push_back({std::string(product.id), product.paid, product.free, FirstGift(player, product)});
  return packs;
}
ResponsePurchasePacks Packs(Player& player, const RequestPurchasePacks&) { return {.CoinPackList = PacksFor(player)}; }

// The last delivered one of each product stays, so that the next one is not the first.
ResponsePurchaseReceipt Deliver(Player& player, const RequestPurchaseReceipt& request) {
  const std::vector<Purchase> all = player.All<Purchase>().List();
  const auto purchase = std::ranges::find(all, request.Receipt, &Purchase::Receipt);
  Check(purchase != all.end());
  if (!purchase->IsDelivered) {
    const Product& product = ProductOf(*purchase);
    const int free = product.free + FirstGift(player, product);
    player.GiveBought({ItemType::PaidMoney, 1, product.paid});
    if (free) player.GiveBought({ItemType::PaidMoneyFree, 1, free});
    for (const Purchase& one : all)
      if (one.IsDelivered && one.ProductId == product.id) player.All<Purchase>().Remove(one.Number);
    player.Change<Purchase>(purchase->Number).IsDelivered = 1;
  }
  return {.CoinPackList = PacksFor(player)};
}

const Endpoints endpoints(Prices, Buy, Receipts, Packs, Deliver);
}  // namespace
}  // namespace server
