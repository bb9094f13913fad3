// Endpoints of guests: other players whose centre card helps in a live.
#pragma once

#include "game/api/records/data/players.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("guest/list", RequestGuestList, ResponseGuestList, Reads)
struct RequestGuestList : EmptyRequest {};
struct ResponseGuestList {
  int Result = 0;
  List<PlayerGuest> GuestList;
  FIELDS(ResponseGuestList, Result, GuestList)
};

ENDPOINT("guest/listliveplay", RequestGuestListLivePlay, ResponseGuestListLivePlay, Reads)
struct RequestGuestListLivePlay {
  int LivePlayId = 0;
  FIELDS(RequestGuestListLivePlay, LivePlayId)
};
struct ResponseGuestListLivePlay {
  int Result = 0;
  List<PlayerGuest> GuestList;
  FIELDS(ResponseGuestListLivePlay, Result, GuestList)
};

ENDPOINT("guest/summarylist", RequestGuestSummaryList, ResponseGuestSummaryList, Reads)
struct RequestGuestSummaryList {
  int LivePlayId = 0;
  FIELDS(RequestGuestSummaryList, LivePlayId)
};
struct ResponseGuestSummaryList {
  int Result = 0;
  List<PlayerGuestSummary> GuestSummaryList;
  FIELDS(ResponseGuestSummaryList, Result, GuestSummaryList)
};
}  // namespace Live::Api
