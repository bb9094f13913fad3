// Actions of state machines that show the player whose profile is open.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/player/units/player_guest_extension.h"
#include "game/data/session/screen_data.h"

namespace Live {
// Null if nobody has been chosen.
static const Api::PlayerGuest* ChosenGuest() {
  // The session holds the guest by value, so there is an object even before a choice; an empty
  // GuestKey marks that case. The returned pointer leads into the session and is good as long as
  // that guest isn't replaced.
  const Api::PlayerGuest& guest = Session<OutGameData>().SelectGuestData;
  return Assert(!guest.GuestKey.empty(), "SelectGuestData is Invalid.") ? &guest : nullptr;
}
static const Api::PlayerCard* CardOf(const Api::PlayerGuest& guest, int cardNo) {
  // Looks through the cards that came with the guest, not those of the player. A CardNo has a
  // meaning within its owner's list, so it must come from the same guest.
  const auto card = std::ranges::find(guest.CardList, cardNo, &Api::PlayerCard::CardNo);
  return Assert(card != guest.CardList.end(), "guest center card is Invalid.") ? &*card : nullptr;
}

ACTION(LIVE_DataManager_OutGameData_GetSelectGuestData, std::string& _guestKey, std::string& _Name,
       std::string& _Introduction, int& _Level, int& _TitleId, FriendStatusType& _Status, std::string& _LastLoginText,
       std::string& _unitName, std::vector<int>& _mainCardNoList, int& _CardId, int& _CardLevel, int& _CardSkillLevel,
       bool& _CardEvolveFlag, int& _CardLimitBreak) {
  const Api::PlayerGuest* const guest = ChosenGuest();
  // The variables are filled in stages: nothing without a guest, the profile without a unit, and
  // the unit's name and card numbers without its centre card. What isn't reached keeps its old
  // value.
  if (!guest) return;
  _guestKey = guest->GuestKey;
  _Name = guest->Name;
  _Introduction = guest->Introduction;
  _Level = guest->Level;
  _TitleId = guest->TitleId;
  _Status = FriendStatusType(guest->Status);
  _LastLoginText = Format("最終ログイン   {0}", PlayerGuestExtension::GetTimeText(*guest));
  if (!Assert(!guest->UnitList.empty(), "guest unit list is Invalid.")) return;
  _unitName = guest->UnitList.front().Name;
  _mainCardNoList = guest->UnitList.front().MainCardNoList;
  // Makes exactly five places, so that the machine can read each of them: {12, 7} becomes {12, 7,
  // 0, 0, 0}, and a longer list is cut. It also lets front() below work when the list came empty.
  _mainCardNoList.resize(5);
  // The first card of the first unit is the centre. If the unit has no cards this searches for
  // number 0.
  const Api::PlayerCard* const centre = CardOf(*guest, _mainCardNoList.front());
  if (!centre) return;
  _CardId = centre->CardId;
  _CardLevel = centre->Level;
  _CardSkillLevel = centre->SkillLevel;
  // The flag is a number here, and just 1 counts as evolved.
  _CardEvolveFlag = centre->EvolveFlag == 1;
  _CardLimitBreak = centre->LimitBreak;
}
ACTION(LIVE_DataManager_OutGameData_GetSelectGuestPlayData, int& _albumCount, int& _easyClearCount,
       int& _normalClearCount, int& _hardClearCount, int& _expertClearCount, int& _easyFullComboCount,
       int& _normalFullComboCount, int& _hardFullComboCount, int& _expertFullComboCount) {
  const Api::PlayerGuest* const guest = ChosenGuest();
  if (!guest) return;
  // These counts come ready with the guest and nothing is added up here. Without a chosen guest
  // all nine variables keep their values.
  const Api::PlayerPlayData& record = guest->PlayData;
  _albumCount = record.CardCollectionCount;
  _easyClearCount = record.LiveClearEasy;
  _normalClearCount = record.LiveClearNormal;
  _hardClearCount = record.LiveClearHard;
  _expertClearCount = record.LiveClearExpert;
  _easyFullComboCount = record.FullComboEasy;
  _normalFullComboCount = record.FullComboNormal;
  _hardFullComboCount = record.FullComboHard;
  _expertFullComboCount = record.FullComboExpert;
}
ACTION(LIVE_DataManager_OutGameData_GetCardDataInSelectGuestData, int _CardNo, int& _CardId, int& _Level, int& _Exp,
       int& _SkillLevel, int& _LimitBreak, bool& _EvolveFlag, bool& _ProtectFlag) {
  const Api::PlayerGuest* const guest = ChosenGuest();
  // _CardNo can be one of those in _mainCardNoList of
  // LIVE_DataManager_OutGameData_GetSelectGuestData. A place that was padded there holds 0; if no
  // card has that number, it is logged and nothing is written.
  const Api::PlayerCard* const card = guest ? CardOf(*guest, _CardNo) : nullptr;
  if (!card) return;
  _CardId = card->CardId;
  _Level = card->Level;
  _Exp = card->Exp;
  _SkillLevel = card->SkillLevel;
  _LimitBreak = card->LimitBreak;
  _EvolveFlag = card->EvolveFlag == 1;
  _ProtectFlag = card->ProtectFlag == 1;
}
}  // namespace Live
