// Endpoints of the gallery of tips.
#pragma once

#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("tips/list", RequestTipsList, ResponseTipsList, Reads)
struct RequestTipsList : EmptyRequest {};
struct ResponseTipsList {
  int Result = 0;
  List<int> PlayerTipsIdList;  // ids of the tips that the player has read
  FIELDS(ResponseTipsList, Result, PlayerTipsIdList)
};

ENDPOINT("tips/status", RequestTipsStatus, ResponseTipsStatus, Reads)
struct RequestTipsStatus : EmptyRequest {};
struct ResponseTipsStatus {
  int Result = 0;
  int PlayerCompleteTipsCount = 0, PlayerTipsCount = 0;
  FIELDS(ResponseTipsStatus, Result, PlayerCompleteTipsCount, PlayerTipsCount)
};
}  // namespace Live::Api
