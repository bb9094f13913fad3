// Texts and pictures of other players, for lists.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"

namespace Live {
NAMES(FriendStatusType, NONE, NotFriend, IsFriend, IsFavorite, RequestFromUser, RequestToUser)
}  // namespace Live

namespace Live::PlayerGuestExtension {
std::string GetTimeText(int64_t lastLoginDate);  // "2 days ago"
inline std::string GetTimeText(const auto& guest)
  requires requires { guest.LastLoginDate; }
{
  return GetTimeText(guest.LastLoginDate);
}

// The centre of the unit that he lends.
int GetCenterCardNo(const Api::PlayerGuest& guest);
const Api::PlayerCard* GetCenterCardData(const Api::PlayerGuest& guest);
int GetCenterCardId(const Api::PlayerGuest& guest);  // 0: none

// Why he did not become a friend; empty if the request was not in vain.
std::string GetRefusalText(const Api::PlayerGuest& guest, ExecResult result);
}  // namespace Live::PlayerGuestExtension
