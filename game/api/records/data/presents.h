// Cleared missions and new presents, which many answers also contain.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
struct ClearPopupInfo {  // a mission that the player has just cleared
  int MissionId = 0;     // the game shows only ids above 0
  int MissionCategory = 0;
  int RandomValue = 0;  // see PlayerMission
  FIELDS(ClearPopupInfo, MissionId, MissionCategory, RandomValue)
};

struct PlayerPresent {
  int PresentId = 0;
  int ItemType = 0, ItemId = 0, ItemCount = 0;
  std::string WordId;  // the message with the reason; if it is empty, ReasonType and its ids tell the reason
  int ReasonType = 0;  // PresentReasonType
  std::string ReasonId;
  int ReasonId1 = 0, ReasonId2 = 0;
  int64_t PresentTime = 0;
  int64_t ExpireTime = 0;  // 0: the present does not expire
  FIELDS(PlayerPresent, PresentId, ItemType, ItemId, ItemCount, WordId, ReasonType, ReasonId, ReasonId1, ReasonId2,
         PresentTime, ExpireTime)
};
}  // namespace Live::Api
