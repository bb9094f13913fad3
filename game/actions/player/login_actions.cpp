// Actions of state machines that show the login bonuses, and the player after the login.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/master/queries/login_bonuses.h"
#include "game/data/player/item_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/player_data.h"

namespace Live {
// "Stone 50 pieces,Gold 1000", in color.
static std::string NoticeOf(const MasterLoginBonus& day) {
  // The text itself tells whether a gift is the first: while it is empty no comma is put in front.
  // The comma stands outside the color tags, so just the name and the count are colored.
  std::string notice;
  for (const auto& [type, id, count] : day.Gifts()) {
    const ItemData gift(type, id, count);
    notice += Format("{0}<color=#4797ff>{1}{2}</color>", notice.empty() ? "" : ",", gift.SimpleItemName(),
                     gift.ItemCountText());
  }
  return notice;
}
// The tables have different row types; their rows are passed on as pointers to the common base, so
// that the caller can treat all types alike. BackgroundOf casts them back.
static std::vector<const MasterLoginBonus*> DaysOf(LoginBonusType type, int group) {
  const auto all = [](const auto& rows) { return std::vector<const MasterLoginBonus*>(rows.begin(), rows.end()); };
  switch (type) {
    case LoginBonusType::Daily: return all(MasterLoginBonusDailyUtility::FetchMasterLoginBonusDailyListByGroup(group));
    case LoginBonusType::Rookie:
      return all(MasterLoginBonusRookieUtility::FetchMasterLoginBonusRookieListByGroup(group));
    case LoginBonusType::ComeBack:
      return all(MasterLoginBonusComebackUtility::FetchMasterLoginBonusComebackListByGroup(group));
    case LoginBonusType::Event: return all(MasterLoginBonusEventUtility::FetchMasterLoginBonusEventListByGroup(group));
    // A type without a table gives no days, and then the caller finds neither icons nor a notice.
    default: return {};
  }
}
static int BackgroundOf(LoginBonusType type, const MasterLoginBonus* today, int bonusId) {
  // Comes before the test for null because an event's background is its bonus id and needs no row
  // of the day.
  if (type == LoginBonusType::Event) return bonusId;
  if (!today) return 0;
  // The cast is right only if `today` comes from DaysOf with the same type. Keep the two functions
  // in step when a type is added. A comeback bonus has no background here and gives 0.
  if (type == LoginBonusType::Daily) return static_cast<const MasterLoginBonusDaily*>(today)->LoginBg;
  return type == LoginBonusType::Rookie ? static_cast<const MasterLoginBonusRookie*>(today)->LoginBg : 0;
}

// The first bonus of this type that the player has not yet seen. The last day tells nothing about the next one.
ACTION(LIVE_DataManager_LoginBonusData_GetData, LoginBonusType _type, int& _loginBonusId, int& _loginBonusGroup,
       int& _dayCount, std::vector<int>& _iconFileIdList, int& _bgId, std::string& _notifyString,
       std::string& _nextNotifyString, std::string& _spanText) {
  const Api::HomeLoginBonusMasterInfo* const info = Session<LoginBonusData>().GetInfo(_type);
  // Nothing to show for this type: the variables stay as they are.
  if (!info) return;
  _loginBonusId = info->LoginBonusId;
  _loginBonusGroup = info->LoginBonusGroup;
  _dayCount = info->DayCount;
  // Just event bonuses set a span further down, so the text of an earlier event must not remain
  // for the other types.
  _spanText.clear();

  const std::vector<const MasterLoginBonus*> days = DaysOf(_type, info->LoginBonusGroup);
  const auto dayOf = [&](int count) {
    // Days are found by their DayCount, not by their place in the list, so gaps or another order
    // in the table do no harm.
    const auto day = std::ranges::find(days, count, &MasterLoginBonus::DayCount);
    return day == days.end() ? nullptr : *day;
  };
  _iconFileIdList.clear();
  // The icons are those of the whole group, in the order of the table, and not just the one of
  // today.
  for (const MasterLoginBonus* const day : days) _iconFileIdList.push_back(day->IconFileId);
  const MasterLoginBonus* const today = dayOf(info->DayCount);
  _bgId = BackgroundOf(_type, today, info->LoginBonusId);
  // In a group of seven days, day 3 finds the row of day 4, but day 7 looks for day 8, gets null
  // and leaves the variable unwritten.
  if (const MasterLoginBonus* const tomorrow = dayOf(info->DayCount + 1)) _nextNotifyString = NoticeOf(*tomorrow);
  // If the table lacks the present day, the ids, the icons and the background have been set by
  // now, but the notice of today has not.
  if (!today) return;
  _notifyString = NoticeOf(*today);
  const auto moment = [](int64_t time) { return Date{time, ServerClock::CurrentTimeSpan}; };
  if (_type == LoginBonusType::Event)
    _spanText = Format("{0:M/d HH:mm}～{1:M/d HH:mm}", moment(today->StartTime), moment(today->EndTime));
}
ACTION(LIVE_DataManager_LoginBonusData_RemoveData, LoginBonusType _type) {
  // LIVE_DataManager_LoginBonusData_GetData leaves its info in the session, so a machine that goes
  // through several bonuses has to run this in between.
  Session<LoginBonusData>().RemoveInfo(_type);
}

ACTION(LIVE_DataManager_PlayerGeneralData_Get, int& CardBoxSize, int& CharacterId, int& Exp, int& FavoriteUnitNo,
       int& FriendPoint, int& LastUseUnitNo, int& Level, int& MaxStamina, int& Money, int& PlayerId, int& Stamina,
       int64_t& StaminaRecoverTime, int& TitleId, std::string& Introduction, std::string& Name, int& PaidMoney,
       int& PaidMoneyFree, int& PaidMoneyAll, int& PlayerStamina) {
  // The name and the present stamina are asked from the manager; the other values are copied from
  // the player's record and coins.
  const auto session = DataManager::Instance();
  const Api::PlayerInfo& player = Player().PlayerInfo;
  const Api::PlayerCoinInfo& coins = Player().PlayerCoinInfo;
  CardBoxSize = player.CardBoxSize;
  CharacterId = player.CharacterId;
  Exp = player.Exp;
  FavoriteUnitNo = player.FavoriteUnitNo;
  FriendPoint = player.FriendPoint;
  LastUseUnitNo = player.LastUseUnitNo;
  Level = player.Level;
  MaxStamina = player.MaxStamina;
  Money = player.Money;
  PlayerId = player.PlayerId;
  // The stored value, which doesn't count what has recovered since; PlayerStamina below does.
  Stamina = player.Stamina;
  StaminaRecoverTime = player.StaminaRecoverTime;
  TitleId = player.TitleId;
  Introduction = player.Introduction;
  Name = session->PlayerName();
  PaidMoney = coins.PaidCoin;
  // Despite the word "Paid", this is the number of free coins. The sum comes ready in TotalCoin
  // and isn't added up here.
  PaidMoneyFree = coins.FreeCoin;
  PaidMoneyAll = coins.TotalCoin;
  PlayerStamina = session->PlayerStamina();  // with the stamina that has recovered since
}
}  // namespace Live
