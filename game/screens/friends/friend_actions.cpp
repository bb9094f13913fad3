// Actions of state machines for the player's friends.
#include "engine/machine.h"
#include "game/data/master/queries/items.h"
#include "game/data/master/queries/player_rules.h"
#include "game/data/session/player_data.h"
#include "game/screens/friends/friend_data_holder.h"

namespace Live {
static FriendDataHolder& Friends() { return *FriendDataHolder::Instance(); }

// ---- lists

STAYING_ACTION(LIVE_FriendDataHolder_LoadData, EventName _successEvent, EventName _errorEvent) {
  Friends().LoadFriendList(
      this, [=, this](ExecResult result) { Send(result == ExecResult::Success ? _successEvent : _errorEvent); });
}
STAYING_ACTION(LIVE_FriendDataHolder_GuestSearch, const std::string& _searchKey, EventName _successEvent,
               EventName _errorEvent) {
  Friends().GuestSearch(this, _searchKey, [=, this](ExecResult result) {
    Send(result == ExecResult::Success ? _successEvent : _errorEvent);
  });
}

static void Add(const FriendDataHolder::Guests& guests, std::vector<std::string>& keys) {
  for (const Api::PlayerGuestSummary& guest : guests) keys.push_back(guest.GuestKey);
}
// One kind after the other, as they are given.
ACTION(LIVE_FriendDataHolder_GetFriendGuestKeyList, const std::vector<In<FriendStatusType>>& _type,
       std::vector<std::string>& _guestKeyList, int& _count) {
  _guestKeyList.clear();
  for (const In<FriendStatusType>& type : _type) Add(Friends().GetFriendList(*type), _guestKeyList);
  _count = int(_guestKeyList.size());
}
ACTION(LIVE_FriendDataHolder_GetAssistGuestKeyList, std::vector<std::string>& _guestKeyList, int& _count,
       int& _maxCount) {
  _guestKeyList.clear();
  Add(Friends().AssistList(), _guestKeyList);
  _count = int(_guestKeyList.size());
  _maxCount = 20;
}
ACTION(LIVE_FriendDataHolder_GetSearchGuestKeyList, std::vector<std::string>& _guestKeyList, int& _count,
       int& _maxCount) {
  _guestKeyList.clear();
  Add(Friends().SearchList(), _guestKeyList);
  _count = int(_guestKeyList.size());
  _maxCount = 0;
}

ACTION(LIVE_FriendDataHolder_IsFriendCountMax, int& _friendCount, int& _favoriteCount) {
  _friendCount = int(Friends().GetFriendList(FriendStatusType::IsFriend).size());
  _favoriteCount = int(Friends().GetFriendList(FriendStatusType::IsFavorite).size());
}
ACTION(LIVE_FriendDataHolder_GetFriendMaxCount, FriendStatusType _type, int& _maxCount) {
  const int level = Player().PlayerInfo.Level;
  const MasterPlayerLevel* const row =
      _type == FriendStatusType::IsFriend ? MasterPlayerLevelUtility::FetchMasterPlayerLevel(level) : nullptr;
  _maxCount = _type == FriendStatusType::IsFavorite ? PlayerRules::mostFavorites : row ? row->MaxFriendNum : 0;
}

// ---- one of them

ACTION(LIVE_FriendDataHolder_GetGuestData, const std::string& _guestKey, std::string& _name, int& _level, int& _titleId,
       std::string& _lastLoginText, FriendStatusType& _friendState, int& _cardId, int& _cardLevel, int& _cardExp,
       int& _skillLevel, int& _limitBreak) {
  const Api::PlayerGuestSummary* const guest = Friends().FindGuestData(_guestKey);
  if (!Assert(guest, "there is no guest with this key")) return;
  _name = guest->Name;
  _level = guest->Level;
  _titleId = guest->TitleId;
  _lastLoginText = PlayerGuestExtension::GetTimeText(*guest);
  _friendState = FriendStatusType(guest->Status);
  _cardId = guest->CenterCardId;
  _cardLevel = guest->CenterCardLevel;
  _cardExp = guest->CenterCardExp;
  _skillLevel = guest->CenterCardSkillLevel;
  _limitBreak = guest->CenterCardLimitBreak;
}

// An operation of the holder. `resultState` tells why a request was in vain.
#define FRIEND_ACTION(operation)                                                                                \
  STAYING_ACTION(LIVE_FriendDataHolder_##operation, const std::string& _guestKey, Out<ExecResult> _resultState, \
                 EventName _successEvent, EventName _errorEvent) {                                              \
    Friends().operation(this, _guestKey, [=, this](ExecResult result) {                                         \
      _resultState = result;                                                                                    \
      Send(result == ExecResult::Success ? _successEvent : _errorEvent);                                        \
    });                                                                                                         \
  }
FRIEND_ACTION(FriendFavorite)
FRIEND_ACTION(FriendCancelFavorite)
FRIEND_ACTION(FriendRequest)
FRIEND_ACTION(FriendRequestCancel)
FRIEND_ACTION(FriendAccept)
FRIEND_ACTION(FriendReject)
FRIEND_ACTION(FriendRemove)
}  // namespace Live
