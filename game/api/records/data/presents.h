// Missions and presents, which many answers report by the way.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct ClearPopupInfo {  // a mission that was cleared just now
  int MissionId = 0;     // from 1 on; others are not shown
  int MissionCategory = 0;
  int RandomValue = 0;  // as in PlayerMission
  FIELDS(ClearPopupInfo, MissionId, MissionCategory, RandomValue)
};

struct PlayerPresent {
  int PresentId = 0;
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  std::string WordId;  // the message that tells the reason; when empty, ReasonType and its ids tell it
  int ReasonType = 0;  // PresentReasonType
  std::string ReasonId;
  int ReasonId1 = 0, ReasonId2 = 0;
  int64_t PresentTime = 0;
  int64_t ExpireTime = 0;  // 0: never
  FIELDS(PlayerPresent, PresentId, ItemType, ItemId, ItemCount, WordId, ReasonType, ReasonId, ReasonId1, ReasonId2,
         PresentTime, ExpireTime)
};
}  // namespace Live::Api
