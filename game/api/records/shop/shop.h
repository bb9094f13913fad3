// Endpoints that sell room for cards and stamina.
#pragma once

#include "game/api/records/data/items.h"
#include "game/api/records/data/players.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("shop/expandcardbox", RequestShopExpandCardBox, ResponseShopExpandCardBox, Undisturbed)
struct RequestShopExpandCardBox {
  int CardBoxSize = 0;  // the current size
  int UseCoin = 0;
  FIELDS(RequestShopExpandCardBox, CardBoxSize, UseCoin)
};
struct ResponseShopExpandCardBox {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  FIELDS(ResponseShopExpandCardBox, Result, PlayerInfo, PlayerCoinInfo)
};

ENDPOINT("shop/staminabycoin", RequestShopStaminaByCoin, ResponseShopStaminaByCoin, Undisturbed)
struct RequestShopStaminaByCoin {
  int Stamina = 0;  // the current stamina
  int UseCoin = 0;
  FIELDS(RequestShopStaminaByCoin, Stamina, UseCoin)
};
struct ResponseShopStaminaByCoin {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  FIELDS(ResponseShopStaminaByCoin, Result, PlayerInfo, PlayerCoinInfo)
};

ENDPOINT("shop/staminabyitem", RequestShopStaminaByItem, ResponseShopStaminaByItem, Undisturbed)
struct RequestShopStaminaByItem {
  int Stamina = 0;  // the current stamina
  std::vector<PlayerStaminaRecoveryItem> UseStaminaItemList;
  FIELDS(RequestShopStaminaByItem, Stamina, UseStaminaItemList)
};
struct ResponseShopStaminaByItem {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  List<PlayerStaminaRecoveryItem> UsedStaminaItemList;
  FIELDS(ResponseShopStaminaByItem, Result, PlayerInfo, UsedStaminaItemList)
};
}  // namespace Live::Api
