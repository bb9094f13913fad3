// What the server tells at the login, and the screens show later.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "game/api/records/data/home_news.h"

namespace Live {
namespace Api {
struct ResponseHomeLogin;
struct ResponsePlayerRegister;
}  // namespace Api

// The last answers to these calls; empty before them.
struct ApiResponseContainer {
  std::shared_ptr<Api::ResponsePlayerRegister> ResponsePlayerRegister;
  std::shared_ptr<Api::ResponseHomeLogin> ResponseHomeLogin;
};

// What the home screen tells.
struct HomeNews {
  std::vector<Api::HomeBanner> HomeBannerList;
  std::deque<Api::HomePopupNews> HomePopupNewsList;  // those that were not shown yet
  std::vector<std::string> TickerNewsList;
};

enum class LoginBonusType { NONE = -1, Daily = 1, Rookie, ComeBack, Event };
NAMES(LoginBonusType, NONE, Daily, Rookie, ComeBack, Event)
// The login bonuses that the player has reached and not yet seen.
struct LoginBonusData {
  std::map<LoginBonusType, std::deque<Api::HomeLoginBonusMasterInfo>> waiting;  // the oldest first

  void AddInfo(const Api::HomeLoginBonusInfo& info);
  const Api::HomeLoginBonusMasterInfo* GetInfo(LoginBonusType type) const;  // the next one, or none
  void RemoveInfo(LoginBonusType type);                                     // it has been shown
};
}  // namespace Live
