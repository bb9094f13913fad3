#include "game/screens/shop/exchange_offers.h"

#include <algorithm>

#include "game/data/master/queries/items.h"

namespace Live {
ItemDataSimple ExchangeData::Reward() const {
  const MasterExchange& offer = *masterExchange;
  return {ItemType(offer.ExchangeRewardType), offer.ExchangeRewardId, offer.ExchangeRewardCount};
}
ItemDataSimple ExchangeData::Price() const {
  const MasterExchange& offer = *masterExchange;
  return {ItemType(offer.ExchangeItemType), offer.ExchangeItemId, offer.ExchangeItemCount};
}
int ExchangeData::Held() const {
  const ItemDataSimple price = Price();
  return ItemUtility::GetPlayerItem(price.itemType, price.itemId).Count;
}
bool ExchangeData::NoLimit() const { return masterExchange->ExchangeLimit == 0; }
int ExchangeData::Stock() const { return NoLimit() ? 0 : std::max(0, masterExchange->ExchangeLimit - ExchangeCount); }
int ExchangeData::Possible(int wanted) const {
  constexpr int most = 999;  // in one go
  const int price = masterExchange->ExchangeItemCount;
  return price < 1 ? 0 : Clamp(wanted, 0, std::min({most, Held() / price, NoLimit() ? most : Stock()}));
}

static ExchangeMode ModeOf(ItemType type) {
  switch (type) {
    case ItemType::Card: return ExchangeMode::Card;
    case ItemType::Strengthen:
    case ItemType::GachaTicket:
    case ItemType::MiniGamePlayTicket:
    case ItemType::ExchangeTicket:
    case ItemType::RehearsalTicket: return ExchangeMode::Ticket;
    case ItemType::NONE:
    case ItemType::Story: return ExchangeMode::None;
    default: return ExchangeMode::Item;
  }
}
std::vector<ExchangeData> ExchangeUtility::Offers(ExchangeMode mode, const std::vector<Api::ExchangeCountLimit>& used,
                                                  int64_t now) {
  std::vector<ExchangeData> offers;
  for (const MasterExchange& offer : MasterDataDatabase::FetchAll<MasterExchange>()) {
    if (now < offer.StartTime || now >= offer.EndTime) continue;
    if (mode != ExchangeMode::None && ModeOf(ItemType(offer.ExchangeRewardType)) != mode) continue;
    const auto count = std::ranges::find_if(used, [&](const Api::ExchangeCountLimit& one) {
      return one.MasterExchangeId == offer.MasterExchangeId && (!one.ExpireTime || now < one.ExpireTime);
    });
    if (count == used.end()) offers.push_back({&offer});
    else offers.push_back({&offer, count->ExchangeCount, count->ExpireTime});
  }
  return offers;
}
std::string ExchangeUtility::GetResetTimingString(ExchangeLimitType type) {
  constexpr int lastHour = 23;
  switch (type) {
    case ExchangeLimitType::Daily: return Format(TextOf("WRD80001325"), lastHour);
    case ExchangeLimitType::Weekly: return Format(TextOf("WRD80001326"), lastHour);
    case ExchangeLimitType::Monthly: return Format(TextOf("WRD80001327"), lastHour);
    default: return TextOf("WRD80000459");
  }
}
}  // namespace Live
