// Actions of state machines for the guests who can help in the prepared live.
#include "engine/machine.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/common.h"
#include "game/data/player/units/player_guest_extension.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/session.h"
#include "game/screens/music/prepare/in_game_data_holder.h"

namespace Live {
using Guest = Api::PlayerGuestSummary;
// The pointer is dereferenced right away, so the holder has to exist before one of these actions
// is entered.
static InGameDataHolder& Guests() { return *InGameDataHolder::Instance(); }

// Waits for the guests of the prepared live. If the server refuses to tell them, there are none.
static void WithGuests(const Ref<Thing>& owner, std::function<void()> then) {
  // With the list already there, `then` runs inside this call, so Finish() can come before the
  // entry of the action has returned. Otherwise it runs later, from the callback, which drops its
  // bool: a refusal goes on with whatever list the holder has.
  if (Guests().AlreadyDataSetup()) then();
  else Guests().HoldData(owner, [then = std::move(then)](bool) { then(); });
}
static const Guest* GuestAt(int index) {
  const InGameDataHolder::Guests& guests = Guests().GetGuestList();
  const bool isThere = index >= 0 && size_t(index) < guests.size();
  // A bad index is logged and gives null, and the callers then write nothing. The pointer leads
  // into the holder's own list, so use it at once and don't keep it.
  return Assert(isThere, "access to guest list is out of range.") ? &guests[size_t(index)] : nullptr;
}

// Without an event the machine goes on, with no guests, when the server refuses.
STAYING_ACTION(LIVE_InGameDataHolder_LoadData, EventName _errorEvent) {
  // Asks for the data each time, without the AlreadyDataSetup() test that WithGuests makes.
  Guests().HoldData(this, FinishOr(_errorEvent));
}
ACTION(LIVE_InGameDataHolder_ClearData) { Guests().ClearData(); }
STAYING_ACTION(LIVE_InGameDataHolder_GetGuestListCount, Out<int> _count) {
  // The captures are copies because the lambda may run after this body has returned.
  WithGuests(this, [=, this] {
    _count = int(Guests().GetGuestList().size());
    Finish();
  });
}
// Chooses the guest for the live.
STAYING_ACTION(LIVE_InGameDataHolder_SetGuestDataByIndex, int _index) {
  WithGuests(this, [=, this] {
    // With an index out of range the earlier choice stays, and the action still finishes, so the
    // machine isn't stuck here.
    if (const Guest* const guest = GuestAt(_index)) Session<BasicInGamePrepareData>().GuestData = *guest;
    Finish();
  });
}

namespace {
class GuestTeller : public Action {
  FIELDS_OF(GuestTeller, Action, _name, _level, _titleId, _guestKey, _friendPoint, _friendState, _cardId, _cardLevel,
            _cardExp, _skillLevel, _limitBreak, _totalParameter)

 protected:
  void Tell(const Guest& guest) const {
    _name = guest.Name;
    _level = guest.Level;
    _titleId = guest.TitleId;
    _guestKey = guest.GuestKey;
    _friendState = FriendStatusType(guest.Status);
    _friendPoint = MasterCommonUtility::GetFriendPoint(FriendStatusType(guest.Status));
    _cardId = guest.CenterCardId;
    _cardLevel = guest.CenterCardLevel;
    _cardExp = guest.CenterCardExp;
    _skillLevel = guest.CenterCardSkillLevel;
    _limitBreak = guest.CenterCardLimitBreak;
    // The summary has no total, so it is worked out from the master card with the guest's level
    // and limit break. The skill level plays no part in it.
    const MasterCard* const card = MasterCardUtility::FetchMasterCard(guest.CenterCardId);
    _totalParameter = MasterCardUtility::CardParameter(card, guest.CenterCardLevel, true, guest.CenterCardLimitBreak,
                                                       AttributeType::NONE)[size_t(CardParameterType::All)];
  }

 private:
  Out<std::string> _name;
  Out<int> _level, _titleId;
  Out<std::string> _guestKey;
  Out<int> _friendPoint;
  Out<FriendStatusType> _friendState;
  Out<int> _cardId, _cardLevel, _cardExp, _skillLevel, _limitBreak, _totalParameter;
};
class LIVE_InGameDataHolder_GetGuestData final : public GuestTeller {
  FIELDS_OF(LIVE_InGameDataHolder_GetGuestData, GuestTeller, _index)
  In<int> _index;

  After OnEnter() override {
    WithGuests(this, [this] {
      // The index is read when the list is there, not when the action is entered.
      if (const Guest* const guest = GuestAt(*_index)) Tell(*guest);
      Finish();
    });
    return Stays;
  }
};
REGISTER(LIVE_InGameDataHolder_GetGuestData)

// The guest who is chosen for the live.
class LIVE_InGameDataHolder_FindGuestDataByDataManager final : public GuestTeller {
  After OnEnter() override {
    const std::optional<Guest>& guest = Session<BasicInGamePrepareData>().GuestData;
    // Needs no wait, since LIVE_InGameDataHolder_SetGuestDataByIndex has put a copy of the guest
    // into the session. Without a choice the variables keep their values.
    if (Assert(guest, "guest data is not found.")) Tell(*guest);
    return Finished;
  }
};
REGISTER(LIVE_InGameDataHolder_FindGuestDataByDataManager)
}  // namespace
}  // namespace Live
