// Endpoints of the exchange shop.
#pragma once

#include "game/api/records/data/items.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
struct ExchangeExchangeItem {
  int ItemType = 0, ItemId = 0, ItemCount = 0;  // ItemCount is the number of items in one exchange
  FIELDS(ExchangeExchangeItem, ItemType, ItemId, ItemCount)
};
struct ExchangeCountLimit {  // how often the player has used an offer
  int MasterExchangeId = 0;
  int ExchangeCount = 0;
  int64_t ExpireTime = 0;  // the count is reset at this time; 0: never
  FIELDS(ExchangeCountLimit, MasterExchangeId, ExchangeCount, ExpireTime)
};

ENDPOINT("exchange/exchange", RequestExchangeExchange, ResponseExchangeExchange)
struct RequestExchangeExchange {
  int MasterExchangeId = 0;
  int ExchangeMultiplierCount = 0;                       // the number of exchanges in this request
  int Money = 0, ExchangePoint = 0;                      // the player's current amounts
  std::vector<PlayerEvolveMaterial> EvolveMaterialList;  // the player's current stock of the price
  ExchangeExchangeItem DestinationItem, SourceItem;      // the item that the player receives, and the price
  FIELDS(RequestExchangeExchange, MasterExchangeId, ExchangeMultiplierCount, Money, ExchangePoint, EvolveMaterialList,
         DestinationItem, SourceItem)
};
struct ResponseExchangeExchange {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  std::optional<PlayerPresent> PresentItem;
  std::optional<ExchangeExchangeItem> UsedItem;
  List<ExchangeCountLimit> ExchangeCountList;
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseExchangeExchange, Result, PlayerInfo, PresentItem, UsedItem, ExchangeCountList,
         PlayerEvolveMaterialList, MissionClearPopupInfoList)
};

ENDPOINT("exchange/status", RequestExchangeStatus, ResponseExchangeStatus, Reads)
struct RequestExchangeStatus : EmptyRequest {};
struct ResponseExchangeStatus {
  int Result = 0;
  List<ExchangeCountLimit> ExchangeCountList;
  FIELDS(ResponseExchangeStatus, Result, ExchangeCountList)
};
}  // namespace Live::Api
