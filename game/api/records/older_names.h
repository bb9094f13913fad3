// Requests that have a second name.
#pragma once

#include "game/api/records/friend.h"
#include "game/api/records/player.h"

namespace Live::Api {
using RequestFriendFCancelFavorite = RequestFriendCancelFavorite;
using RequestTitleUpdateIntro = RequestPlayerUpdateIntro;
}  // namespace Live::Api
