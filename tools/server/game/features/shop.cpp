// Purchases with stones and food, and the exchange shop.
#include "game/api/records/shop/shop.h"

#include "engine/date.h"
#include "game/api/records/shop/exchange.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/master/tables/shop.h"
#include "tools/server/game/endpoints.h"

namespace server {
namespace {
ResponseShopExpandCardBox ExpandCardBox(Player& player, const RequestShopExpandCardBox& request) {
  const Master& master = player.game.master;
  Check(request.CardBoxSize == player.info.CardBoxSize);  // otherwise another device has already bought it
  const int size = player.info.CardBoxSize + master.Setting("card_possession_expansion_value");
  const int cost = master.Setting("card_possession_expansion_cost");
  Check(size <= master.Setting("card_possession_max"), Error::CardBoxAtItsMost);
  Check(request.UseCoin == cost, Error::CostWrong);
  player.TakeStones(cost);
  player.info.CardBoxSize = size;
  return {};
}

void CheckHungry(const Player& player) { Check(player.Stamina() < player.info.MaxStamina, Error::StaminaFull); }
ResponseShopStaminaByCoin StaminaByCoin(Player& player, const RequestShopStaminaByCoin& request) {
  const int cost = player.game.master.Setting("life_recovery_cost");
  CheckHungry(player);
  Check(request.UseCoin == cost, Error::CostWrong);
  player.TakeStones(cost);
  player.AddStamina(player.info.MaxStamina);
  return {};
}
ResponseShopStaminaByItem StaminaByItem(Player& player, const RequestShopStaminaByItem& request) {
  CheckHungry(player);
  Check(!request.UseStaminaItemList.empty());
  for (const PlayerStaminaRecoveryItem& used : request.UseStaminaItemList) {
    const auto* food = player.game.master.One<&MasterItem::ItemId>(used.StaminaItemId);
    Check(food &&
          (food->ItemType == int(ItemType::MaxStaminaRecovery) || food->ItemType == int(ItemType::StaminaRecovery)));
    player.Take({food->ItemType, food->ItemId, used.Count}, Error::ItemShort);
    player.AddStamina(used.Count * PlayerRules::StaminaOf(*food, player.info.MaxStamina));
  }
  return {.UsedStaminaItemList = request.UseStaminaItemList};
}

// ---- exchange shop

struct Exchanged {
  int MasterExchangeId = 0;
  int Count = 0;
  int64_t ExpireTime = 0;  // the count is reset at this time; 0: never
  FIELDS(Exchanged, MasterExchangeId, Count, ExpireTime)
};

// At midnight, as the shop tells, while other days begin at five.
int64_t EndOfCount(int64_t now, int limitType) {
  enum { Day = 1, Week, Month };
  const Date today = Date{now, kZone}.Midnight();
  const Date::Calendar date = today.ToCalendar();
  if (limitType == Day) return today.PlusDays(1).seconds;
  if (limitType == Week) return today.PlusDays(7 - (date.weekday + 6) % 7).seconds;
  if (limitType != Month) return 0;
  return Date::Of({.year = date.year, .month = date.month, .day = 1}, kZone).PlusMonths(1).seconds;
}
// A clock that goes back begins no new count, unless the old one would last for more than a week longer.
Exchanged CountOf(Player& player, const MasterExchange& offer) {
  constexpr int kWeek = 7 * 24 * 3600;
  const int64_t now = player.game.now, end = EndOfCount(now, offer.LimitType);
  const Exchanged* used = player.Find<Exchanged>(offer.MasterExchangeId);
  const bool holds = used && end <= used->ExpireTime && used->ExpireTime <= EndOfCount(now + kWeek, offer.LimitType);
  return holds ? *used : Exchanged{offer.MasterExchangeId, 0, end};
}
std::vector<ExchangeCountLimit> Counts(Player& player) {
  std::vector<ExchangeCountLimit> counts;
  for (const Exchanged& one : player.All<Exchanged>())
    if (const auto* offer = player.game.master.One<&MasterExchange::MasterExchangeId>(one.MasterExchangeId))
      if (const Exchanged used = CountOf(player, *offer); used.Count)
        counts.push_back({used.MasterExchangeId, used.Count, used.ExpireTime});
  return counts;
}
ResponseExchangeStatus Status(Player& player, const RequestExchangeStatus&) {
  return {.ExchangeCountList = Counts(player)};
}

ResponseExchangeExchange Exchange(Player& player, const RequestExchangeExchange& request) {
  constexpr int kMost = 999;
  const Game& game = player.game;
  const auto* offer = game.master.One<&MasterExchange::MasterExchangeId>(request.MasterExchangeId);
  Check(offer, Error::OfferUnknown);
  Check(game.IsOn(*offer), Error::OfferOver);
  const int times = request.ExchangeMultiplierCount;
  Check(times >= 1 && times <= kMost);
  Exchanged used = CountOf(player, *offer);
  used.Count += times;
  Check(!offer->ExchangeLimit || used.Count <= offer->ExchangeLimit, Error::OfferUsedUp);
  player.Take({offer->ExchangeItemType, offer->ExchangeItemId, offer->ExchangeItemCount * times}, Error::PaymentShort);
  player.Change<Exchanged>(offer->MasterExchangeId) = used;
  const PlayerPresent* const present =
      player.Send({offer->ExchangeRewardType, offer->ExchangeRewardId, offer->ExchangeRewardCount * times},
                  PresentReasonType::Trade, offer->MasterExchangeId);
  Check(present, Error::OfferUnknown);  // nobody pays for nothing
  return {.PresentItem = *present,
          .UsedItem = ExchangeExchangeItem{offer->ExchangeItemType, offer->ExchangeItemId, offer->ExchangeItemCount},
          .ExchangeCountList = Counts(player)};
}

const Endpoints endpoints(ExpandCardBox, StaminaByCoin, StaminaByItem, Status, Exchange);
}  // namespace
}  // namespace server
