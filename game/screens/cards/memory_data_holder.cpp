#include "game/screens/cards/memory_data_holder.h"

#include <algorithm>

#include "engine/machine.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"

namespace Live {
using PlayerDataUtility::GetUnit;

void MemoryDataHolder::HoldData() {
  const std::vector<int> units = PlayerDataUtility::GetUnitNoList();
  if (!currentUnitNo && !units.empty()) currentUnitNo = units.front();
  currentCardIndex = -1;
  currentCardNo = 0;
  InitCurrentUnitCardNoList();
}
void MemoryDataHolder::InitCurrentUnitCardNoList() {
  if (const Api::PlayerUnit* const unit = GetUnit(currentUnitNo)) cards_ = unit->MainCardNoList;
}

static const MasterCard* MasterOf(int cardNo) {
  const int cardId = cardNo ? PlayerDataUtility::FindPlayerCardId(cardNo) : 0;
  return cardId ? MasterCardUtility::FetchMasterCard(cardId) : nullptr;
}
void MemoryDataHolder::SetMainCurrentUnitCardNo(int cardIndex, int cardNo) {
  if (cards_.empty()) InitCurrentUnitCardNoList();
  if (!Assert(cardIndex >= 0 && size_t(cardIndex) < cards_.size(), "the unit has no place {0}", cardIndex)) return;
  int& place = cards_[size_t(cardIndex)];
  const MasterCard* const card = MasterOf(cardNo);
  const auto other = std::ranges::find_if(cards_, [&](const int& at) {
    const MasterCard* const there = &at == &place ? nullptr : MasterOf(at);
    return card && there && UnitUtility::IsSameCard(*card, *there);
  });
  if (other != cards_.end()) *other = place;
  place = cardNo;
}

bool MemoryDataHolder::IsChangeCurrentUnitCardNoList() const {
  const Api::PlayerUnit* const unit = GetUnit(currentUnitNo);
  return unit && cards_ != unit->MainCardNoList;
}
bool MemoryDataHolder::IsEnableChangeUnitByCurrentUnitCardNoList() const {
  return IsChangeCurrentUnitCardNoList() && cards_.size() == GetUnit(currentUnitNo)->MainCardNoList.size() &&
         !std::ranges::count(cards_, 0);
}
void MemoryDataHolder::ChangeUnitByCurrentUnitCardNoList(Ref<Thing> caller, Callback callback) {
  if (!IsEnableChangeUnitByCurrentUnitCardNoList()) return Expect(caller, std::move(callback))(false);
  Api::PlayerUnit unit = *GetUnit(currentUnitNo);
  unit.MainCardNoList = cards_;
  SaveUnitData(std::move(unit), caller, std::move(callback));
}
void MemoryDataHolder::SaveUnitData(Api::PlayerUnit unit, Ref<Thing> caller, Callback callback) {
  const Callback end = Expect(caller, std::move(callback));
  const Api::PlayerUnit* const saved = GetUnit(currentUnitNo);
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

ACTION(LIVE_MemoryDataHolder_LoadData) { Unit().HoldData(); }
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
  _unitNo = Unit().currentUnitNo;
  _CardIndex = Unit().currentCardIndex;
  _CardNo = Unit().currentCardNo;
}
ACTION(LIVE_MemoryDataHolder_SetCurrentSelectedCardData, int _UnitNo, int _CardIndex, int _CardNo) {
  Unit().currentUnitNo = _UnitNo;
  Unit().currentCardIndex = _CardIndex;
  Unit().currentCardNo = _CardNo;
}
}  // namespace Live
