// Endpoints of the present box. A present can contain any item, so an answer has lists for everything it can change.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/api/records/data/characters.h"
#include "game/api/records/data/items.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("present/list", RequestPresentList, ResponsePresentList, Reads)
struct RequestPresentList : EmptyRequest {};
struct ResponsePresentList {
  int Result = 0;
  List<PlayerPresent> PresentList;
  FIELDS(ResponsePresentList, Result, PresentList)
};

struct PlayerPresentLog {
  int PresentId = 0;
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  std::string WordId;
  int ReasonType = 0;  // PresentReasonType
  std::string ReasonId;
  int64_t PresentTime = 0, ReceiveTime = 0;
  FIELDS(PlayerPresentLog, PresentId, ItemType, ItemId, ItemCount, WordId, ReasonType, ReasonId, PresentTime,
         ReceiveTime)
};

ENDPOINT("present/log", RequestPresentLog, ResponsePresentLog, Reads)
struct RequestPresentLog : EmptyRequest {};
struct ResponsePresentLog {
  int Result = 0;
  List<PlayerPresentLog> PresentList;
  FIELDS(ResponsePresentLog, Result, PresentList)
};

ENDPOINT("present/receive", RequestPresentReceive, ResponsePresentReceive)
struct RequestPresentReceive {
  int PresentId = 0;
  FIELDS(RequestPresentReceive, PresentId)
};
struct ResponsePresentReceive {
  int Result = 0;
  List<PlayerCard> PlayerCardList;
  std::optional<Api::PlayerInfo> PlayerInfo;
  List<PlayerItem> PlayerItemList;
  List<PlayerStrengthenItem> PlayerStrengthenItemList;
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  List<PlayerTitle> PlayerTitleList;
  List<PlayerCostumeList> PlayerCostumeClosetList;
  List<PlayerCharacter> PlayerCharacterList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponsePresentReceive, Result, PlayerCardList, PlayerInfo, PlayerItemList, PlayerStrengthenItemList,
         PlayerEvolveMaterialList, PlayerTitleList, PlayerCostumeClosetList, PlayerCharacterList,
         PlayerCharacterStoryList, PlayerCoinInfo, MissionClearPopupInfoList)
};

struct PlayerPresentReceiveItemTypeList {
  int ItemType = 0;
  int ReceiveCount = 0;
  FIELDS(PlayerPresentReceiveItemTypeList, ItemType, ReceiveCount)
};
struct PlayerPresentReceiveItemIdList {
  int PresentId = 0;
  int Received = 0;  // 0: received, 1: the player has no room for it, 2: it has expired
  FIELDS(PlayerPresentReceiveItemIdList, PresentId, Received)
};

ENDPOINT("present/receiveall", RequestPresentReceiveAll, ResponsePresentReceiveAll)
struct RequestPresentReceiveAll {
  std::vector<int> PresentIdList;
  FIELDS(RequestPresentReceiveAll, PresentIdList)
};
struct ResponsePresentReceiveAll {
  int Result = 0;
  List<PlayerCard> PlayerCardList;
  std::optional<Api::PlayerInfo> PlayerInfo;
  List<PlayerItem> PlayerItemList;
  List<PlayerStrengthenItem> PlayerStrengthenItemList;
  List<PlayerEvolveMaterial> PlayerEvolveMaterialList;
  List<PlayerTitle> PlayerTitleList;
  List<PlayerCostumeList> PlayerCostumeClosetList;
  std::optional<Api::PlayerCoinInfo> PlayerCoinInfo;
  List<PlayerPresentReceiveItemTypeList> ReceiveItemTypeList;
  List<PlayerPresentReceiveItemIdList> PresentReceivedList;
  int IsFailed = 0;
  List<PlayerCharacter> PlayerCharacterList;
  List<PlayerCharacterStory> PlayerCharacterStoryList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponsePresentReceiveAll, Result, PlayerCardList, PlayerInfo, PlayerItemList, PlayerStrengthenItemList,
         PlayerEvolveMaterialList, PlayerTitleList, PlayerCostumeClosetList, PlayerCoinInfo, ReceiveItemTypeList,
         PresentReceivedList, IsFailed, PlayerCharacterList, PlayerCharacterStoryList, MissionClearPopupInfoList)
};
}  // namespace Live::Api
