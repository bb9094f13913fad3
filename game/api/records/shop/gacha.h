// Endpoints of gacha draws, one for each way to pay, and the common records that the screens use for all of them.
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
// What the server does automatically with drawn cards. The lists have a flag for each rarity: index 1 is N, 2 is R, 3
// is SR and 4 is UR. An empty list switches the function off.
struct GachaConfig {
  int AutoProtectFlag = 0;
  std::vector<int> AutoSellFlagList;
  int AutoStrengthenBaseCardNo = 0;  // the card that uses up the drawn cards to level up; 0: none
  std::vector<int> AutoStrengthenFlagList;
  int AutoLimitBreakExcessExecuteFlag = 0;  // 1: protects cards that have reached the maximum number of limit breaks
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

// The common part of all answers.
struct ResponseGachaLot {
  int Result = 0;
  List<GachaLotResult> LotResultList;
  std::optional<Api::PlayerInfo> PlayerInfo;
  std::optional<Api::CardStrengthenInfo> CardStrengthenInfo;
  std::optional<Api::CardSellInfo> CardSellInfo;
  List<int> LimitBreakCardNoList;
  List<CardLimitBreakInfo> CardLimitBreakInfoList;  // one for each card in LimitBreakCardNoList
  List<PlayerCard> PlayerCardList;
  List<PlayerStrengthenItem> PlayerStrengthenItemList;
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  FIELDS(ResponseGachaLot, Result, LotResultList, PlayerInfo, CardStrengthenInfo, CardSellInfo, LimitBreakCardNoList,
         CardLimitBreakInfoList, PlayerCardList, PlayerStrengthenItemList, PlayerEvolveMaterialList)
};

ENDPOINT("gacha/lotbycoin", RequestGachaLotByCoin, ResponseGachaLotByCoin, Undisturbed)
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

// The discounted draw, which is available once a day and costs paid coins.
ENDPOINT("gacha/discountlot", RequestGachaDiscountLot, ResponseGachaDiscountLot, Undisturbed)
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

// Costs friend points.
ENDPOINT("gacha/lotbypoint", RequestGachaLotByPoint, ResponseGachaLotByPoint, Undisturbed)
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

ENDPOINT("gacha/lotbyticket", RequestGachaLotByTicket, ResponseGachaLotByTicket, Undisturbed)
struct RequestGachaLotByTicket {
  int GachaId = 0;
  int Count = 0;
  int UseItemId = 0;  // the ItemId of the ticket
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

// ---- common records of all draws, which the screens use

struct SimpleRequestGachaLot {
  int gachaId = 0;
  GachaType gachaType = GachaType::NONE;
  GachaCostType lotCostType = GachaCostType::NONE;  // determines which request is sent
  GachaLotType lotType = GachaLotType::Normal;
  int count = 0;
  int haveCost = 0, useCost = 0;
};

struct SimpleResponseGachaLot {
  struct LimitBreakData {
    int CardNo = 0;
    std::optional<CardLimitBreakInfo> Info;  // empty if the answer contains fewer of them than cards
  };

  SimpleResponseGachaLot() = default;  // an empty result
  explicit SimpleResponseGachaLot(const ResponseGachaLot& answer);

  std::vector<GachaLotResult> LotResultList;
  std::optional<Api::CardStrengthenInfo> CardStrengthenInfo;
  std::optional<Api::CardSellInfo> CardSellInfo;
  std::vector<LimitBreakData> CardLimitBreakDataList;
};
}  // namespace Live::Api
