// Endpoints of gacha draws, stamina and the exchange.
#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/api/records/shop/exchange.h"
#include "game/api/records/shop/gacha.h"
#include "game/api/records/shop/shop.h"
#include "game/data/master/tables/items.h"
#include "game/data/master/tables/shop.h"
#include "game/data/player/events/gacha_data.h"
#include "game/data/player/item_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"

namespace Live {
using namespace Api;

// ---- gacha

static int FindTicketId(const SimpleRequestGachaLot& draw) {
  const auto ticket = GachaUtility::GetGachaTicketItemData(draw.gachaType, draw.gachaId,
                                                           draw.lotType == GachaLotType::TicketTen ? 10 : 1);
  return ticket ? ticket->ItemId : 0;
}

// The options of the player for drawn cards. Only N are sold, or teach another card.
static GachaConfig CreateGachaConfig() {
  const GachaSettingData& settings = LocalDataManager::Instance()->localData.gachaSettingData;
  GachaConfig config{.AutoProtectFlag = settings.autoProtectFlag};
  if (settings.autoSellFlag) config.AutoSellFlagList = {0, 1, 0, 0};
  const int base = settings.autoStrengthenFlag ? settings.AutoStrengthenBaseCardNo() : 0;
  if (base > 0) {
    config.AutoStrengthenBaseCardNo = base;
    config.AutoStrengthenFlagList = {0, 1, 0, 0};
  }
  if (settings.autoLimitbreakFlag) {
    config.AutoLimitBreakExcessExecuteFlag = settings.autoLimitbreakMaxProtectFlag;
    const auto flag = [&](RarityType rarity) {
      return int(std::ranges::count(settings.autoLimitbreakRaritys, rarity) > 0);
    };
    config.AutoLimitBreakFlagList = {0, flag(RarityType::N), flag(RarityType::R), flag(RarityType::SR),
                                     flag(RarityType::UR)};
  }
  return config;
}

Task ApiCallManager::GachaLot(SimpleRequestGachaLot simpleRequestData, OnDrawn finishCallback) {
  const SimpleRequestGachaLot& draw = simpleRequestData;
  const GachaConfig gachaConfig = CreateGachaConfig();
  const auto drawn = std::make_shared<SimpleResponseGachaLot>();
  const auto keep = [=](const ResponseGachaLot& answer) { *drawn = SimpleResponseGachaLot(answer); };
  switch (draw.lotCostType) {
    case GachaCostType::Coin:
      co_await CallTask(
          {RequestGachaLotByCoin{draw.gachaId, draw.count, draw.haveCost, draw.useCost, gachaConfig}, keep});
      break;
    case GachaCostType::Friend:
      co_await CallTask(
          {RequestGachaLotByPoint{draw.gachaId, draw.count, draw.haveCost, draw.useCost, gachaConfig}, keep});
      break;
    case GachaCostType::Discount:
      co_await CallTask({RequestGachaDiscountLot{draw.gachaId, draw.haveCost, draw.useCost, gachaConfig}, keep});
      break;
    case GachaCostType::Ticket:
      co_await CallTask({RequestGachaLotByTicket{draw.gachaId, draw.count, FindTicketId(draw), draw.haveCost,
                                                 draw.useCost, gachaConfig},
                         keep});
      break;
    default: break;
  }
  if (finishCallback) finishCallback(*drawn);
}

// ---- stamina and exchange

Task ApiCallManager::RecoveryStaminaByPaidMoney(int usePaidMoney, OnAnswer<ResponseShopStaminaByCoin> finishCallback,
                                                OnError failedCallback) {
  const int stamina = DataManager::Instance()->PlayerStamina();
  co_await CallTask({RequestShopStaminaByCoin{stamina, usePaidMoney}, finishCallback}, failedCallback,
                    Refused::Callback);
}
Task ApiCallManager::RecoveryStaminaByItem(std::vector<PlayerItem> useItemList,
                                           OnAnswer<ResponseShopStaminaByItem> finishCallback, OnError failedCallback) {
  RequestShopStaminaByItem request{DataManager::Instance()->PlayerStamina(), {}};
  for (const PlayerItem& item : useItemList)
    if (item.Count) request.UseStaminaItemList.push_back({item.ItemId, item.Count});
  co_await CallTask({request, finishCallback}, failedCallback, Refused::Callback);
}

Task ApiCallManager::ExchangeExchange(MasterExchange masterExchange, int exchangeCount,
                                      OnAnswer<ResponseExchangeExchange> callBack) {
  PlayerData& player = Player();
  const MasterExchange& offer = masterExchange;
  RequestExchangeExchange request{
      .MasterExchangeId = offer.MasterExchangeId,
      .ExchangeMultiplierCount = exchangeCount,
      .Money = player.PlayerInfo.Money,
      .ExchangePoint = player.PlayerInfo.ExchangePoint,
      .DestinationItem = {offer.ExchangeRewardType, offer.ExchangeRewardId, offer.ExchangeRewardCount},
      .SourceItem = {offer.ExchangeItemType, offer.ExchangeItemId, offer.ExchangeItemCount}};
  if (ItemType(offer.ExchangeItemType) == ItemType::EvolveMaterial)
    for (const auto& material : player.EvolveMaterialList())
      if (material->ItemId == offer.ExchangeItemId)
        request.EvolveMaterialList.push_back({material->ItemId, material->Count});
  // The answer tells what is left of money and materials, but not of tickets and coins.
  const auto pay = [=](const ResponseExchangeExchange& answer) {
    const ItemData held = ItemUtility::GetPlayerItem(ItemType(offer.ExchangeItemType), offer.ExchangeItemId);
    const int left = std::max(held.Count - offer.ExchangeItemCount * exchangeCount, 0);
    if (held.Master<MasterItem>()) Player().AddItemList({{held.ItemId, left}});
    if (callBack) callBack(answer);
  };
  co_await CallTask({request, pay});
}
}  // namespace Live
