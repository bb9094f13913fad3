// What the home screen tells: login bonuses, badges, banners and news.
#pragma once

#include "engine/fields.h"

namespace Live::Api {
// A login bonus that the player has received.
struct HomeLoginBonusMasterInfo {
  int LoginBonusId = 0;
  int LoginBonusGroup = 0;
  int DayCount = 0;  // today's reward is the one for this day
  FIELDS(HomeLoginBonusMasterInfo, LoginBonusId, LoginBonusGroup, DayCount)
};
struct HomeLoginBonusInfo {
  std::vector<HomeLoginBonusMasterInfo> DailyInfoList, RookieInfoList, TotalInfoList, EventInfoList, ComebackInfoList;
  FIELDS(HomeLoginBonusInfo, DailyInfoList, RookieInfoList, TotalInfoList, EventInfoList, ComebackInfoList)
};

struct HomeBadge {  // numbers on the badges of the home screen
  int NewsCount = 0;
  int PresentCount = 0;
  int MissionClearCount = 0, MissionNewCount = 0;
  int FriendRequest = 0;
  FIELDS(HomeBadge, NewsCount, PresentCount, MissionClearCount, MissionNewCount, FriendRequest)
};

struct HomeBanner {
  std::string ImageUrl;
  int JumpType = 0;        // 1 event, 2 gacha, 3 song, 4 exchange shop, 5 information, 6 browser
  std::string JumpOption;  // the id or address of the target
  FIELDS(HomeBanner, ImageUrl, JumpType, JumpOption)
};
struct HomePopupNews {
  int PopupId = 0;  // a popup with the same id is shown only once
  std::string Title, Body;
  FIELDS(HomePopupNews, PopupId, Title, Body)
};
}  // namespace Live::Api
