// What machines can ask of the game server. Each action ends with one of its events, when the player's data is already
// updated. If the server refuses, a dialog tells the player why.
#include <algorithm>

#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/api/api_manager.h"
#include "game/api/live_session.h"
#include "game/api/records/card.h"
#include "game/api/records/friend.h"
#include "game/api/records/member.h"
#include "game/api/records/player.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_costumes.h"
#include "game/data/player/units/unit_utility.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"
#include "game/ui/then.h"

// A callback that sends an event of the action. It ends with the state.
#define SENDS(event) [=, this](const auto&) { Send(event); }

namespace Live {
static ApiCallManager& Server() { return *ApiCallManager::Instance(); }

// ---- units

// A copy, because the player's unit changes only when the server has agreed.
static std::optional<Api::PlayerUnit> CopyOf(int unitNo) {
  // Assert hands back its condition, so an unknown number gives an empty result. The callers turn
  // that into their error event.
  const Api::PlayerUnit* const unit = PlayerDataUtility::GetUnit(unitNo);
  return Assert(unit, "the player has no unit {0}", unitNo) ? std::optional(*unit) : std::nullopt;
}

STAYING_ACTION(LIVE_Api_AutoChangeUnitCostume, int _unitNo, CostumeAutoSelectPriority _autoSelectPriority,
               Out<bool> _allChange, EventName _successEvent, EventName _errorEvent) {
  auto unit = CopyOf(_unitNo);
  // Each main card needs its own costume entry. A unit with five cards but four costumes ends with
  // the error event, and the server is not asked.
  const bool canChange =
      unit && !unit->CostumeIdList.empty() && unit->CostumeIdList.size() == unit->MainCardNoList.size();
  // The check of `canChange` comes first because `unit` may be empty. ChooseCostumes works on the
  // copy, and its result is only reported: the unit is sent to the server even if it is false.
  _allChange = canChange && UnitUtility::ChooseCostumes(*unit, _autoSelectPriority);
  // Leaves before a request starts. The event is still needed, since the machine would otherwise
  // stay in this state.
  if (!canChange) return Send(_errorEvent);
  StartTask(Server().CardUpdateUnit({*unit}, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_ChangeUnitCostume, int _unitNo, int _cardIndexInMain, int _costumeId, EventName _successEvent,
               EventName _errorEvent) {
  auto unit = CopyOf(_unitNo);
  // Places count from 0, so a unit with five costumes takes 0 to 4. A missing unit makes this
  // false too, which keeps the access below from reaching into an empty optional.
  const bool isThere = unit && _cardIndexInMain >= 0 && size_t(_cardIndexInMain) < unit->CostumeIdList.size();
  if (!Assert(isThere, "the unit has no place {0}", _cardIndexInMain)) return Send(_errorEvent);
  unit->CostumeIdList[size_t(_cardIndexInMain)] = _costumeId;
  // The whole unit is sent, with one costume replaced. If the server refuses, the copy is dropped
  // and the player's unit is as before.
  StartTask(Server().CardUpdateUnit({*unit}, SENDS(_successEvent), SENDS(_errorEvent)));
}
// The best cards for a song. `ignorePriorityEvent`: they are saved, but some do not have the wished effect.
STAYING_ACTION(LIVE_Api_AutoSetUnit, int _UnitNo, AttributeType _attributeType, CardParameterType _cardParameterType,
               MainCardSortPriority _mainCardSortPriority, EventName _successEvent, EventName _ignorePriorityEvent,
               EventName _errorEvent) {
  // The copy is used only to check that the unit exists. SortUnitNo takes the number and returns a
  // unit of its own.
  if (!CopyOf(_UnitNo)) return Send(_errorEvent);
  const auto [unit, isSuccess] =
      UnitUtility::SortUnitNo(_UnitNo, _attributeType, _cardParameterType, _mainCardSortPriority);
  // Whether the wish was met is known before the request, so the event for a successful save is
  // picked here. A refusal by the server sends the error event in both cases.
  const Id saved = isSuccess ? _successEvent : _ignorePriorityEvent;
  StartTask(Server().CardUpdateUnit({unit}, SENDS(saved), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_BreakUnit, int _UnitNo, EventName _successEvent, EventName _errorEvent) {
  auto unit = CopyOf(_UnitNo);
  if (!unit) return Send(_errorEvent);
  std::ranges::fill(unit->MainCardNoList, 0);  // all places stay, and are empty
  // Only the cards are cleared. The name and the costumes go back to the server unchanged.
  std::ranges::fill(unit->SubCardNoList, 0);
  StartTask(Server().CardUpdateUnit({*unit}, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_SaveUnitName, int _UnitNo, const std::string& _value, EventName _successEvent,
               EventName _errorEvent) {
  auto unit = CopyOf(_UnitNo);
  if (!unit) return Send(_errorEvent);
  // Nothing but the name differs from the player's unit, yet the request carries all of it, as
  // with the costumes.
  unit->Name = _value;
  StartTask(Server().CardUpdateUnit({*unit}, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_SaveFavoriteNo, int _favoriteUnitNo, EventName _successEvent, EventName _errorEvent) {
  // Needs only the number, so no copy of the unit is made here.
  StartTask(Server().CardSetFavoriteUnit(_favoriteUnitNo, SENDS(_successEvent), SENDS(_errorEvent)));
}

// ---- cards

STAYING_ACTION(LIVE_Api_CardCollection, EventName _successEvent, EventName _errorEvent) {
  StartTask(Server().CardCollection(SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_EvolveCard, int _cardNo, EventName _successEvent, EventName _errorEvent) {
  StartTask(Server().CardEvolve(_cardNo, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_SellCard, const std::vector<int>& _cardNoList, EventName _successEvent, EventName _errorEvent) {
  // An empty choice is answered with the error event at once, without a request.
  if (_cardNoList.empty()) return Send(_errorEvent);
  StartTask(Server().CardSell(_cardNoList, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_SetProtectByCardNo, int _cardNo, bool _protect, EventName _successEvent,
               EventName _errorEvent) {
  // The server takes two lists, the cards to protect and those to release. For card 7 with
  // `_protect` false it gets an empty list and then {7}.
  const std::vector<int> card{_cardNo}, none;
  StartTask(
      Server().CardProtect(_protect ? card : none, _protect ? none : card, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_SetProtectByCardNoList, const std::vector<int>& _protectCardNo,
               const std::vector<int>& _nonprotectCardNo, EventName _successEvent, EventName _errorEvent) {
  // One of the lists may be empty. Only when both are is there nothing to ask.
  if (_protectCardNo.empty() && _nonprotectCardNo.empty()) return Send(_errorEvent);
  StartTask(Server().CardProtect(_protectCardNo, _nonprotectCardNo, SENDS(_successEvent), SENDS(_errorEvent)));
}

// ---- the player

STAYING_ACTION(LIVE_Api_ChangePlayerName, const std::string& _value, EventName _successEvent, EventName _errorEvent) {
  StartTask(Server().PlayerUpdateName(_value, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_ChangePlayerIntroduction, const std::string& _value, EventName _successEvent,
               EventName _errorEvent) {
  StartTask(Server().PlayerUpdateIntro(_value, SENDS(_successEvent), SENDS(_errorEvent)));
}
// Tells the server which notes the player has read. Notes that it refuses are sent again the next time.
STAYING_ACTION(LIVE_Api_MemberNoteRead, EventName _finishEvent) {
  // The action has a single event and the callback receives no result, so the machine goes on the
  // same way whether or not the server took the notes.
  ApiManager::Instance()->MemberNoteReadTask(While(this, [=, this] { Send(_finishEvent); }));
}
STAYING_ACTION(LIVE_Api_StaminaByItem, int _itemId, int _count, EventName _successEvent, EventName _errorEvent) {
  const auto item = PlayerDataUtility::FindItemData(_itemId);
  // An item the player's data does not have, or a count below 1, ends here without a request and
  // without the dialog below.
  if (!item || _count < 1) return Send(_errorEvent);
  // SENDS would drop the reason that comes with a refusal. This callback shows it in the dialog
  // first and then sends the event.
  const auto refused = [=, this](const std::string& why) {
    Server().ShowApiErrorDialog(why);
    Send(_errorEvent);
  };
  // The request takes a list of pairs of item and count; here it has just one pair.
  StartTask(Server().RecoveryStaminaByItem({{item->ItemId, _count}}, SENDS(_successEvent), refused));
}

// ---- lives and events

// Starts the prepared live. A music video has no guest.
STAYING_ACTION(LIVE_Api_LiveStart, EventName _successEvent, EventName _errorEvent) {
  // A copy, so taking out the guest for a music video leaves the prepared data in the session as
  // it is.
  BasicInGamePrepareData live = Session<BasicInGamePrepareData>();
  if (live.Difficulty == DifficultyType::MusicVideo) live.GuestData.reset();
  // `live` is moved into the call and must not be used after this line. One callback serves both
  // results and chooses the event by its flag.
  StartTask(LiveSession::Start(std::move(live),
                               [=, this](bool isStarted) { Send(isStarted ? _successEvent : _errorEvent); }));
}
// Sends nothing: what the event's home screen shows comes with LIVE_Api_MarathonEventHome.
ACTION(LIVE_Api_GetEventHome) {}
STAYING_ACTION(LIVE_Api_MarathonEventHome, EventName _successEvent, EventName _errorEvent) {
  StartTask(Server().MarathonEventHome(SENDS(_successEvent), SENDS(_errorEvent)));
}

// ---- other players and members

// Finds the player whose profile is shown next.
STAYING_ACTION(LIVE_DataManager_OutGameData_LoadAPISelectGuestData, const std::string& _guestKey, EventName _endEvent,
               EventName _errorEvent) {
  // There are two ways to the error event: the server refuses, or it answers with a list that is
  // missing or empty.
  const auto found = [=, this](const Api::ResponseFriendSearch& answer) {
    const auto& players = answer.PlayerFriendSearchList;
    // The list itself may be missing, so that is checked before whether it is empty.
    if (!Assert(players && !players->empty(), "nobody has this key of a guest")) return Send(_errorEvent);
    // Only the first player found is kept. It is stored before the event is sent, because the next
    // screen may read it at once.
    Session<OutGameData>().SelectGuestData = players->front();
    Send(_endEvent);
  };
  StartTask(Server().FriendSearch(_guestKey, found, SENDS(_errorEvent)));
}

STAYING_ACTION(LIVE_Api_PresentCostume, int _characterId, int _costumeId, EventName _successEvent,
               EventName _errorEvent) {
  // Both arguments are plain ints, so swapping the character and the costume would still compile.
  // The same holds for the item and the costume in the trade below.
  StartTask(Server().MemberPresent(_characterId, _costumeId, SENDS(_successEvent), SENDS(_errorEvent)));
}
STAYING_ACTION(LIVE_Api_TradeCostume, int _itemId, int _costumeId, EventName _successEvent, EventName _errorEvent) {
  StartTask(Server().MemberCostumeTrade(_itemId, _costumeId, SENDS(_successEvent), SENDS(_errorEvent)));
}
}  // namespace Live
