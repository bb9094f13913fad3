// What machines do with the unit that the player edits.
#include "engine/machine.h"
#include "game/screens/holders/memory_data_holder.h"

namespace Live {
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
