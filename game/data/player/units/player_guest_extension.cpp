#include "game/data/player/units/player_guest_extension.h"

#include <algorithm>

#include "engine/format.h"
#include "game/data/master/master_text.h"
#include "game/data/session/server_clock.h"
#include "game/framework/utility/time_utility.h"

namespace Live {
std::string PlayerGuestExtension::GetTimeText(int64_t lastLoginDate) {
  using namespace HXBase::Utility::TimeUtility;
  const int64_t passed = std::max<int64_t>(ServerClock::CurrentTimeNum() - lastLoginDate, 0);
  if (passed >= Day) return Format(TextOf("WRD80001205"), passed / Day);
  if (passed >= Hour) return Format(TextOf("WRD80001206"), passed / Hour);
  return Format(TextOf("WRD80001207"), passed / Minute);
}

int PlayerGuestExtension::GetCenterCardNo(const Api::PlayerGuest& guest) {
  if (guest.UnitList.empty() || guest.UnitList[0].MainCardNoList.empty()) return 0;
  return std::max(guest.UnitList[0].MainCardNoList[0], 0);
}
const Api::PlayerCard* PlayerGuestExtension::GetCenterCardData(const Api::PlayerGuest& guest) {
  const auto card = std::ranges::find(guest.CardList, GetCenterCardNo(guest), &Api::PlayerCard::CardNo);
  return card == guest.CardList.end() ? nullptr : &*card;
}
int PlayerGuestExtension::GetCenterCardId(const Api::PlayerGuest& guest) {
  const Api::PlayerCard* card = GetCenterCardData(guest);
  return card ? card->CardId : 0;
}
std::string PlayerGuestExtension::GetRefusalText(const Api::PlayerGuest& guest, ExecResult result) {
  switch (result) {
    case ExecResult::Error_AlreadyFriend: return Format(TextOf("WRD80001074"), guest.Name);
    case ExecResult::Error_OverFriendCount: return TextOf("WRD80001075");
    case ExecResult::Error_OverFriendCountByGuest: return Format(TextOf("WRD80001076"), guest.Name);
    default: return "";
  }
}
}  // namespace Live
