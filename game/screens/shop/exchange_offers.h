// The offers of the exchange shop: their prices, their rewards, and how often each can be used.
#pragma once

#include "game/api/records/shop/exchange.h"
#include "game/data/player/item_data.h"
#include "game/data/session/screen_data.h"

namespace Live {
struct MasterExchange;
enum class ExchangeLimitType { NoLimit, Daily, Weekly, Monthly };
NAMES(ExchangeLimitType, NoLimit, Daily, Weekly, Monthly)
NAMES(ExchangeMode, None, Card, Ticket, Item)

struct ExchangeData {
  const MasterExchange* masterExchange = nullptr;
  int ExchangeCount = 0;         // how often the player has used it in this period
  int64_t ExpireTime = 0;        // the end of the period; 0: none
  int FeatureExchangeCount = 0;  // how often he plans to

  ItemDataSimple Reward() const;  // of one exchange, like the price
  ItemDataSimple Price() const;
  int Held() const;  // how much the player has of its currency
  bool NoLimit() const;
  int Stock() const;  // 0 for an offer without a limit, too
  bool IsSoldOut() const { return !NoLimit() && !Stock(); }
  int Possible(int wanted) const;  // as many exchanges as are wanted, paid for and in stock
};

namespace ExchangeUtility {
// The present offers of a tab, in the order of the table. Without a limit in the list an offer was never used.
std::vector<ExchangeData> Offers(ExchangeMode mode, const std::vector<Api::ExchangeCountLimit>& used, int64_t now);
std::string GetResetTimingString(ExchangeLimitType type);
}  // namespace ExchangeUtility
}  // namespace Live
