// Endpoints of the titles that stand beside a player's name.
#pragma once

#include "game/api/records/data/players.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("title/list", RequestTitleList, ResponseTitleList, Reads)
struct RequestTitleList {
  int Max = 0;            // the maximum number of titles in the answer
  int CursorTitleId = 0;  // the answer begins after this title
  FIELDS(RequestTitleList, Max, CursorTitleId)
};
struct ResponseTitleList {
  int Result = 0;
  List<int> PlayerTitleIdList;
  FIELDS(ResponseTitleList, Result, PlayerTitleIdList)
};

ENDPOINT("title/update", RequestTitleUpdate, ResponseTitleUpdate)
struct RequestTitleUpdate {
  int TitleId = 0;
  FIELDS(RequestTitleUpdate, TitleId)
};
struct ResponseTitleUpdate {
  int Result = 0;
  std::optional<Api::PlayerInfo> PlayerInfo;
  FIELDS(ResponseTitleUpdate, Result, PlayerInfo)
};
}  // namespace Live::Api
