// Endpoints of friends. A GuestKey identifies another player. Answers contain the changed list of friends.
#pragma once

#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/api/records/end_point.h"

namespace Live::Api {
ENDPOINT("friend/accept", RequestFriendAccept, ResponseFriendAccept)
struct RequestFriendAccept {
  std::string GuestKey;
  FIELDS(RequestFriendAccept, GuestKey)
};
struct ResponseFriendAccept {
  int Result = 0;
  int ExecResult = 0;
  List<PlayerGuest> PlayerFriendList;
  List<ClearPopupInfo> MissionClearPopupInfoList;
  FIELDS(ResponseFriendAccept, Result, ExecResult, PlayerFriendList, MissionClearPopupInfoList)
};

ENDPOINT("friend/cancel", RequestFriendCancel, ResponseFriendCancel)
struct RequestFriendCancel {
  std::string GuestKey;
  FIELDS(RequestFriendCancel, GuestKey)
};
struct ResponseFriendCancel {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendCancel, Result, PlayerFriendList)
};

ENDPOINT("friend/cancelfavorite", RequestFriendCancelFavorite, ResponseFriendCancelFavorite)
struct RequestFriendCancelFavorite {
  std::string GuestKey;
  FIELDS(RequestFriendCancelFavorite, GuestKey)
};
using RequestFriendFCancelFavorite = RequestFriendCancelFavorite;  // its older name
struct ResponseFriendCancelFavorite {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendCancelFavorite, Result, PlayerFriendList)
};

ENDPOINT("friend/deny", RequestFriendDeny, ResponseFriendDeny)
struct RequestFriendDeny {
  std::string GuestKey;
  FIELDS(RequestFriendDeny, GuestKey)
};
struct ResponseFriendDeny {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendDeny, Result, PlayerFriendList)
};

ENDPOINT("friend/favorite", RequestFriendFavorite, ResponseFriendFavorite)
struct RequestFriendFavorite {
  std::string GuestKey;
  FIELDS(RequestFriendFavorite, GuestKey)
};
struct ResponseFriendFavorite {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendFavorite, Result, PlayerFriendList)
};

ENDPOINT("friend/list", RequestFriendList, ResponseFriendList, Reads)
struct RequestFriendList : EmptyRequest {};
struct ResponseFriendList {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList, PlayerAssistGuestList;
  FIELDS(ResponseFriendList, Result, PlayerFriendList, PlayerAssistGuestList)
};

ENDPOINT("friend/remove", RequestFriendRemove, ResponseFriendRemove)
struct RequestFriendRemove {
  std::string GuestKey;
  FIELDS(RequestFriendRemove, GuestKey)
};
struct ResponseFriendRemove {
  int Result = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendRemove, Result, PlayerFriendList)
};

ENDPOINT("friend/request", RequestFriendRequest, ResponseFriendRequest, Undisturbed)
struct RequestFriendRequest {
  std::string GuestKey;
  FIELDS(RequestFriendRequest, GuestKey)
};
struct ResponseFriendRequest {
  int Result = 0;
  int ExecResult = 0;
  List<PlayerGuest> PlayerFriendList;
  FIELDS(ResponseFriendRequest, Result, ExecResult, PlayerFriendList)
};

ENDPOINT("friend/search", RequestFriendSearch, ResponseFriendSearch, Reads)
struct RequestFriendSearch {
  std::string SearchKey;  // the GuestKey of the player to search for
  FIELDS(RequestFriendSearch, SearchKey)
};
struct ResponseFriendSearch {
  int Result = 0;
  List<PlayerGuest> PlayerFriendSearchList;
  FIELDS(ResponseFriendSearch, Result, PlayerFriendSearchList)
};

ENDPOINT("friend/summarylist", RequestFriendSummaryList, ResponseFriendSummaryList, Reads)
struct RequestFriendSummaryList : EmptyRequest {};
struct ResponseFriendSummaryList {
  int Result = 0;
  List<PlayerGuestSummary> FriendPlayerGuestSummaryList;  // friends, and players with an open friend request
  List<PlayerGuestSummary> AssistPlayerGuestSummaryList;
  FIELDS(ResponseFriendSummaryList, Result, FriendPlayerGuestSummaryList, AssistPlayerGuestSummaryList)
};
}  // namespace Live::Api
