#include "game/screens/cards/memory_data_holder.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/api/records/card.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"
#include "game/data/session/live_choices.h"
#include "game/data/texts/message_manager.h"

namespace Live {
using PlayerDataUtility::GetUnit;

static const MasterCard* MasterOf(int cardNo) {
  const int cardId = cardNo ? PlayerDataUtility::FindPlayerCardId(cardNo) : 0;
  return cardId ? MasterCardUtility::FetchMasterCard(cardId) : nullptr;
}

int MemoryDataHolder::currentUnitNo() { return Chosen<LiveUnit>(PlayerDataUtility::GetUnitNoList()); }
std::string MemoryDataHolder::Name() {
  const std::string name = PlayerDataUtility::GetUnitName(currentUnitNo());
  return name.empty() ? Format(TextOf("Music.Unit"), currentUnitNo()) : name;
}
void MemoryDataHolder::Turn(int by) {
  const std::vector<int> units = PlayerDataUtility::GetUnitNoList();
  if (units.empty()) return;
  const auto now = std::ranges::find(units, currentUnitNo()) - units.begin();
  Choose<LiveUnit>(units[size_t(now + by + std::ssize(units)) % units.size()]);
}

const std::vector<int>& MemoryDataHolder::MainCurrentUnitCardNoList() const {
  static const std::vector<int> none;
  const Api::PlayerUnit* const unit = GetUnit(currentUnitNo());
  return IsChanged(currentUnitNo()) ? edited_.at(currentUnitNo()) : unit ? unit->MainCardNoList : none;
}
void MemoryDataHolder::SetMainCurrentUnitCardNo(int cardIndex, int cardNo) {
  std::vector<int> cards = MainCurrentUnitCardNoList();
  if (!Assert(cardIndex >= 0 && size_t(cardIndex) < cards.size(), "the unit has no place {0}", cardIndex)) return;
  int& place = cards[size_t(cardIndex)];
  const MasterCard* const card = MasterOf(cardNo);
  const auto other = std::ranges::find_if(cards, [&](const int& at) {
    const MasterCard* const there = &at == &place ? nullptr : MasterOf(at);
    return card && there && UnitUtility::IsSameCard(*card, *there);
  });
  if (other != cards.end()) *other = place;
  place = cardNo;
  edited_[currentUnitNo()] = std::move(cards);
}
void MemoryDataHolder::Take(const std::vector<int>& cards) {
  for (size_t i = 0; i < cards.size(); ++i) SetMainCurrentUnitCardNo(int(i), cards[i]);
}

// A card that the player has used up meanwhile ends what he has planned with it.
bool MemoryDataHolder::IsChanged(int unitNo) const {
  const auto edited = edited_.find(unitNo);
  const Api::PlayerUnit* const unit = GetUnit(unitNo);
  if (edited == edited_.end() || !unit || edited->second == unit->MainCardNoList) return false;
  const std::vector<int> his = PlayerDataUtility::GetPlayerCardNoList();
  return std::ranges::all_of(edited->second, [&](int card) { return !card || std::ranges::count(his, card); });
}
bool MemoryDataHolder::IsAnyChanged() const {
  return std::ranges::any_of(edited_, [this](const auto& unit) { return IsChanged(unit.first); });
}
bool MemoryDataHolder::IsEnableChangeUnitByCurrentUnitCardNoList() const {
  return IsChangeCurrentUnitCardNoList() && !std::ranges::count(MainCurrentUnitCardNoList(), 0);
}
void MemoryDataHolder::ChangeUnitByCurrentUnitCardNoList(Ref<Thing> caller, Callback callback) {
  if (!IsEnableChangeUnitByCurrentUnitCardNoList()) return Expect(caller, std::move(callback))(false);
  Api::PlayerUnit unit = *GetUnit(currentUnitNo());
  unit.MainCardNoList = MainCurrentUnitCardNoList();
  SaveUnitData(std::move(unit), caller, std::move(callback));
}
void MemoryDataHolder::Dissolve(Ref<Thing> caller, Callback callback) {
  const Api::PlayerUnit* const saved = GetUnit(currentUnitNo());
  if (!saved) return Expect(caller, std::move(callback))(false);
  Api::PlayerUnit unit = *saved;
  std::ranges::fill(unit.MainCardNoList, 0);
  std::ranges::fill(unit.SubCardNoList, 0);
  GiveUp(unit.UnitNo);
  SaveUnitData(std::move(unit), caller, std::move(callback));
}
void MemoryDataHolder::SaveUnitData(Api::PlayerUnit unit, Ref<Thing> caller, Callback callback) {
  const Callback end = Expect(caller, std::move(callback));
  const Api::PlayerUnit* const saved = GetUnit(currentUnitNo());
  if (!saved) return end(false);
  unit.CostumeIdList.resize(unit.MainCardNoList.size());
  for (size_t i = 0; i < unit.MainCardNoList.size(); ++i) {
    const int cardNo = unit.MainCardNoList[i];
    if (i < saved->MainCardNoList.size() && saved->MainCardNoList[i] == cardNo) continue;
    const MasterCard* const card = MasterOf(cardNo);
    unit.CostumeIdList[i] = card ? card->CostumeId : 0;
  }
  StartTask(ApiCallManager::Instance()->CardUpdateUnit({std::move(unit)}, Ends(end, true), Ends(end, false)));
}

// ---- actions of state machines

static MemoryDataHolder& Unit() { return *MemoryDataHolder::Instance(); }

// Begins with the cards that the unit has.
ACTION(LIVE_MemoryDataHolder_LoadData) {
  Unit().currentCardIndex = -1;
  Unit().currentCardNo = 0;
  Unit().InitCurrentUnitCardNoList();
}
ACTION(LIVE_MemoryDataHolder_InitCurrentUnitCardNoList) { Unit().InitCurrentUnitCardNoList(); }
ACTION(LIVE_MemoryDataHolder_GetCurrentUnitCardNo, std::vector<int>& _cardNoList) {
  _cardNoList = Unit().MainCurrentUnitCardNoList();
}
ACTION(LIVE_MemoryDataHolder_SetCurrentUnitCardNo, int _cardIndex, int _cardNo) {
  Unit().SetMainCurrentUnitCardNo(_cardIndex, _cardNo);
}
ACTION(LIVE_MemoryDataHolder_IsChangeCurrentUnitCardNoList, bool& _result) {
  _result = Unit().IsChangeCurrentUnitCardNoList();
}
ACTION(LIVE_MemoryDataHolder_IsEnableChangeUnitByCurrentUnitCardNoList, bool& _result) {
  _result = Unit().IsEnableChangeUnitByCurrentUnitCardNoList();
}
STAYING_ACTION(LIVE_MemoryDataHolder_ChangeUnitByCurrentUnitCardNoList, EventName _successEvent,
               EventName _errorEvent) {
  Unit().ChangeUnitByCurrentUnitCardNoList(this,
                                           [=, this](bool isDone) { Send(isDone ? _successEvent : _errorEvent); });
}
ACTION(LIVE_MemoryDataHolder_GetCurrentSelectedCardData, int& _unitNo, int& _CardIndex, int& _CardNo) {
  _unitNo = MemoryDataHolder::currentUnitNo();
  _CardIndex = Unit().currentCardIndex;
  _CardNo = Unit().currentCardNo;
}
ACTION(LIVE_MemoryDataHolder_SetCurrentSelectedCardData, int _UnitNo, int _CardIndex, int _CardNo) {
  Choose<LiveUnit>(_UnitNo);
  Unit().currentCardIndex = _CardIndex;
  Unit().currentCardNo = _CardNo;
}
}  // namespace Live
