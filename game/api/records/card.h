// Endpoints of cards and units.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/api/records/data/items.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
// The one endpoint here that is marked Reads. The macro ties the request type to its path, which
// callers get from EndPoint with that type.
ENDPOINT("card/collection", RequestCardCollection, ResponseCardCollection, Reads)
struct RequestCardCollection : EmptyRequest {};
struct ResponseCardCollection {
  int Result = 0;
  List<int> PlayerCardCollectionIdList;  // the CardIds of all cards that the player has ever owned
  FIELDS(ResponseCardCollection, Result, PlayerCardCollectionIdList)
};

// Keyed by CardId, not CardNo, so several copies of a card share one entry.
struct PlayerCardCollection {
  int CardId = 0;
  int State = 0;
  FIELDS(PlayerCardCollection, CardId, State)
};

ENDPOINT("card/evolve", RequestCardEvolve, ResponseCardEvolve)
struct RequestCardEvolve {
  // A CardNo, not a CardId: the player can own several cards with the same CardId, and this picks
  // one of them.
  int BaseCardNo = 0;
  std::vector<PlayerEvolveMaterial> UseEvolveMaterialList;  // one for each slot; an empty slot has zeros
  FIELDS(RequestCardEvolve, BaseCardNo, UseEvolveMaterialList)
};
struct ResponseCardEvolve {
  int Result = 0;
  // The type needs Api:: because the member has the same name and would otherwise change what the
  // name means inside the struct. Empty means that no card came, which differs from a card full of
  // zeros.
  std::optional<Api::PlayerCard> PlayerCard;
  // New totals, not the amounts used: with 10 in stock and 3 in the request, Count here is 7.
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  List<PlayerCardCollection> PlayerCardCollectionList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseCardEvolve, Result, PlayerCard, PlayerEvolveMaterialList, PlayerCardCollectionList,
         PlayerCharacterStoryList, MissionClearPopupInfoList)
};

ENDPOINT("card/limitbreak", RequestCardLimitBreak, ResponseCardLimitBreak)
struct RequestCardLimitBreak {
  int BaseCardNo = 0;
  // The CardNos of the cards to use up, as distinct from BaseCardNo, the card that stays.
  std::vector<int> MaterialCardNoList;
  FIELDS(RequestCardLimitBreak, BaseCardNo, MaterialCardNoList)
};
struct ResponseCardLimitBreak {
  int Result = 0;
  std::optional<CardLimitBreakInfo> LimitBreakInfo;
  std::optional<Api::PlayerCard> PlayerCard;
  List<int> DeleteCardNoList;
  // Units refer to cards by CardNo, so apply this together with DeleteCardNoList; otherwise a unit
  // could still name a card that is gone.
  List<PlayerUnit> PlayerUnitList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseCardLimitBreak, Result, LimitBreakInfo, PlayerCard, DeleteCardNoList, PlayerUnitList,
         MissionClearPopupInfoList)
};

ENDPOINT("card/protect", RequestCardProtect, ResponseCardProtect)
struct RequestCardProtect {
  // Two lists of CardNos, so that one request can set and clear protection on different cards.
  std::vector<int> ProtectCardNoList, UnprotectCardNoList;
  FIELDS(RequestCardProtect, ProtectCardNoList, UnprotectCardNoList)
};
struct ResponseCardProtect {
  int Result = 0;
  List<PlayerCard> PlayerCardList;
  FIELDS(ResponseCardProtect, Result, PlayerCardList)
};

ENDPOINT("card/sell", RequestCardSell, ResponseCardSell)
struct RequestCardSell {
  std::vector<int> SellCardNoList;
  FIELDS(RequestCardSell, SellCardNoList)
};
struct ResponseCardSell {
  int Result = 0;
  // The balance before and after, not the price: 500 and 800 mean that the sale earned 300.
  std::optional<CardSellInfo> SellInfo;
  std::optional<Api::PlayerInfo> PlayerInfo;
  List<int> DeleteCardNoList;
  List<PlayerUnit> PlayerUnitList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseCardSell, Result, SellInfo, PlayerInfo, DeleteCardNoList, PlayerUnitList, MissionClearPopupInfoList)
};

ENDPOINT("card/setfavoriteunit", RequestCardSetFavoriteUnit, ResponseCardSetFavoriteUnit)
struct RequestCardSetFavoriteUnit {
  // A UnitNo. PlayerInfo holds the choice as FavoriteUnitNo, which is why the answer brings the
  // player and no units.
  int FavoriteUnitNo = 0;
  FIELDS(RequestCardSetFavoriteUnit, FavoriteUnitNo)
};
struct ResponseCardSetFavoriteUnit {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  FIELDS(ResponseCardSetFavoriteUnit, Result, PlayerInfo)
};

ENDPOINT("card/strengthen", RequestCardStrengthen, ResponseCardStrengthen)
struct RequestCardStrengthen {
  int BaseCardNo = 0;
  std::vector<int> MaterialCardNoList;
  // Count is the number to use here, while PlayerStrengthenItemList in the answer has the totals
  // that are left.
  std::vector<PlayerStrengthenItem> UseStrengthenItemList;
  FIELDS(RequestCardStrengthen, BaseCardNo, MaterialCardNoList, UseStrengthenItemList)
};
struct ResponseCardStrengthen {
  int Result = 0;
  // Exp values are running totals that do not restart at a level: 1200 before and 1500 after is a
  // gain of 300, even if the level rose in between.
  std::optional<CardStrengthenInfo> StrengthenInfo;
  std::optional<Api::PlayerCard> PlayerCard;
  List<int> DeleteCardNoList;
  List<PlayerStrengthenItem> PlayerStrengthenItemList;
  List<PlayerUnit> PlayerUnitList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseCardStrengthen, Result, StrengthenInfo, PlayerCard, DeleteCardNoList, PlayerStrengthenItemList,
         PlayerUnitList, MissionClearPopupInfoList)
};

ENDPOINT("card/updateunit", RequestCardUpdateUnit, ResponseCardUpdateUnit)
struct RequestCardUpdateUnit {
  // CostumeIdList follows the order of MainCardNoList, so swapping the cards at places 0 and 2
  // means swapping those costumes too. An emptied place keeps its position with a 0.
  std::vector<PlayerUnit> UpdateUnitList;  // only units that have changed
  FIELDS(RequestCardUpdateUnit, UpdateUnitList)
};
struct ResponseCardUpdateUnit {
  int Result = 0;
  List<PlayerUnit> PlayerUnitList;
  FIELDS(ResponseCardUpdateUnit, Result, PlayerUnitList)
};
}  // namespace Live::Api
