// Endpoints of gacha draws, one for each way to pay, and what the screens take from any of them.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/api/records/data/characters.h"
#include "game/api/records/data/items.h"
#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/data/schedules.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
// What shall become of drawn cards by themselves. The lists hold a flag for each rarity: 1 N, 2 R, 3 SR, 4 UR; an empty
// one switches it off.
struct GachaConfig {
  int AutoProtectFlag = 0;
  std::vector<int> AutoSellFlagList;
  int AutoStrengthenBaseCardNo = 0;  // the card that learns from them; 0: none
  std::vector<int> AutoStrengthenFlagList;
  int AutoLimitBreakExcessExecuteFlag = 0;  // protect what has all its limit breaks
  std::vector<int> AutoLimitBreakFlagList;
  FIELDS(GachaConfig, AutoProtectFlag, AutoSellFlagList, AutoStrengthenBaseCardNo, AutoStrengthenFlagList,
         AutoLimitBreakExcessExecuteFlag, AutoLimitBreakFlagList)
};
struct GachaLotResult {
  int Type = 0;  // ItemType
  int Id = 0;
  int AutoEffect = 0;  // GachaLotAutoEffect
  int NewFlag = 0;
  FIELDS(GachaLotResult, Type, Id, AutoEffect, NewFlag)
};

// What all draws answer.
struct ResponseGachaLot {
  int Result = 0;
  List<GachaLotResult> LotResultList;
  std::optional<Api::PlayerInfo> PlayerInfo;
  std::optional<Api::CardStrengthenInfo> CardStrengthenInfo;
  std::optional<Api::CardSellInfo> CardSellInfo;
  List<int> LimitBreakCardNoList;
  List<CardLimitBreakInfo> CardLimitBreakInfoList;  // one for each of these cards
  List<PlayerCard> PlayerCardList;
  List<PlayerStrengthenItem> PlayerStrengthenItemList;
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  FIELDS(ResponseGachaLot, Result, LotResultList, PlayerInfo, CardStrengthenInfo, CardSellInfo, LimitBreakCardNoList,
         CardLimitBreakInfoList, PlayerCardList, PlayerStrengthenItemList, PlayerEvolveMaterialList)
};

ENDPOINT("gacha/lotbycoin", RequestGachaLotByCoin, ResponseGachaLotByCoin)
struct RequestGachaLotByCoin {
  int GachaId = 0;
  int Count = 0;
  int HaveCost = 0, UseCost = 0;
  Api::GachaConfig GachaConfig;
  FIELDS(RequestGachaLotByCoin, GachaId, Count, HaveCost, UseCost, GachaConfig)
};
struct ResponseGachaLotByCoin : ResponseGachaLot {
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  List<PlayerCharacterCostumeWear> PlayerCharacterCostumeList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  FIELDS_OF(ResponseGachaLotByCoin, ResponseGachaLot, PlayerCoinInfo, PlayerCharacterCostumeList,
            MissionClearPopupInfoList, PlayerCharacterStoryList)
};

// Once a day, from paid coins only.
ENDPOINT("gacha/discountlot", RequestGachaDiscountLot, ResponseGachaDiscountLot)
struct RequestGachaDiscountLot {
  int GachaId = 0;
  int HaveCost = 0, UseCost = 0;
  Api::GachaConfig GachaConfig;
  FIELDS(RequestGachaDiscountLot, GachaId, HaveCost, UseCost, GachaConfig)
};
struct ResponseGachaDiscountLot : ResponseGachaLot {
  List<PlayerGachaDiscount> PlayerGachaDiscountList;
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  List<PlayerCharacterCostumeWear> PlayerCharacterCostumeList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  FIELDS_OF(ResponseGachaDiscountLot, ResponseGachaLot, PlayerGachaDiscountList, PlayerCoinInfo,
            PlayerCharacterCostumeList, MissionClearPopupInfoList, PlayerCharacterStoryList)
};

// For friend points.
ENDPOINT("gacha/lotbypoint", RequestGachaLotByPoint, ResponseGachaLotByPoint)
struct RequestGachaLotByPoint {
  int GachaId = 0;
  int Count = 0;
  int HaveCost = 0, UseCost = 0;
  Api::GachaConfig GachaConfig;
  FIELDS(RequestGachaLotByPoint, GachaId, Count, HaveCost, UseCost, GachaConfig)
};
struct ResponseGachaLotByPoint : ResponseGachaLot {
  List<PlayerCharacterCostumeWear> PlayerCharacterCostumeList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  FIELDS_OF(ResponseGachaLotByPoint, ResponseGachaLot, PlayerCharacterCostumeList, MissionClearPopupInfoList,
            PlayerCharacterStoryList)
};

ENDPOINT("gacha/lotbyticket", RequestGachaLotByTicket, ResponseGachaLotByTicket)
struct RequestGachaLotByTicket {
  int GachaId = 0;
  int Count = 0;
  int UseItemId = 0;  // the ticket
  int HaveCost = 0, UseCost = 0;
  Api::GachaConfig GachaConfig;
  FIELDS(RequestGachaLotByTicket, GachaId, Count, UseItemId, HaveCost, UseCost, GachaConfig)
};
struct ResponseGachaLotByTicket : ResponseGachaLot {
  List<PlayerCharacterCostumeWear> PlayerCharacterCostumeList;
  List<PlayerItem> PlayerItemList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  FIELDS_OF(ResponseGachaLotByTicket, ResponseGachaLot, PlayerCharacterCostumeList, PlayerItemList,
            MissionClearPopupInfoList, PlayerCharacterStoryList)
};

// ---- any draw, as the screens see it

struct SimpleRequestGachaLot {
  int gachaId = 0;
  GachaType gachaType = GachaType::NONE;
  GachaCostType lotCostType = GachaCostType::NONE;  // decides which of the requests is sent
  GachaLotType lotType = GachaLotType::Normal;
  int count = 0;
  int haveCost = 0, useCost = 0;
};

struct SimpleResponseGachaLot {
  struct LimitBreakData {
    int CardNo = 0;
    std::optional<CardLimitBreakInfo> Info;  // none when the answer has fewer of them than cards
  };

  SimpleResponseGachaLot() = default;  // nothing was drawn
  explicit SimpleResponseGachaLot(const ResponseGachaLot& answer);

  std::vector<GachaLotResult> LotResultList;
  std::optional<Api::CardStrengthenInfo> CardStrengthenInfo;
  std::optional<Api::CardSellInfo> CardSellInfo;
  std::vector<LimitBreakData> CardLimitBreakDataList;
};
}  // namespace Live::Api
