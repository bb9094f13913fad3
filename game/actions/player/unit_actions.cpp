// Actions of state machines that read the player's units. For missing ones the variables stay as they are.
#include "engine/machine.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/common.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"
#include "game/ui/widgets/radar_chart.h"

namespace Live {
using PlayerDataUtility::CardParameters;
using enum CardParameterType;

static Api::PlayerGuestSummary GuestWith(int cardId, int level, int limitBreak) {  // 0: nobody
  return {.CenterCardId = cardId, .CenterCardLevel = level, .CenterCardLimitBreak = limitBreak};
}
ACTION(LIVE_GameManager_PlayerData_GetCardParamSumAll, AttributeType _musicAttribute,
       const std::vector<int>& _mainCardNo, const std::vector<int>& _subCardNo, int _guestCardId, int _guestCardLevel,
       int _guestCardLimitBreak, int& _VocalValue, int& _DanceValue, int& _VisualValue, int& _PhysicalValue,
       int& _MentalValue, int& _LifeValue, int& _TotalValue) {
  const CardParameters sum = UnitUtility::Strength(
      _mainCardNo, _subCardNo, GuestWith(_guestCardId, _guestCardLevel, _guestCardLimitBreak), _musicAttribute);
  _VocalValue = sum[size_t(Vocal)];
  _DanceValue = sum[size_t(Dance)];
  _VisualValue = sum[size_t(Visual)];
  _PhysicalValue = sum[size_t(Physical)];
  _MentalValue = sum[size_t(Mental)];
  _LifeValue = sum[size_t(Life)];
  _TotalValue = sum[size_t(All)];
}
// One chart shows the main cards, the other one also the supporting cards and the guest.
ACTION(LIVE_GameManager_PlayerData_SetUnitParameter, int _unitNo, AttributeType _musicAttribute, int _guestCardId,
       int _guestCardLevel, int _guestCardLimitBreak, Ref<GameObject> _sumRadar, Ref<GameObject> _Radar) {
  const Api::PlayerUnit* const unit = PlayerDataUtility::GetUnit(_unitNo);
  if (!unit) return;
  const CardParameters own = PlayerDataUtility::GetCardParamList(unit->MainCardNoList, true, _musicAttribute);
  const std::vector<int> supporting = UnitUtility::SortSubCardNoList(unit->MainCardNoList, _musicAttribute);
  const CardParameters all =
      UnitUtility::Strength(unit->MainCardNoList, supporting,
                            GuestWith(_guestCardId, _guestCardLevel, _guestCardLimitBreak), _musicAttribute);
  const auto show = [](const Ref<GameObject>& object, const CardParameters& values) {
    const Ref<VX::VX_RadarChart> chart = object ? object->Get<VX::VX_RadarChart>() : nullptr;
    if (!chart) return;
    constexpr CardParameterType corners[] = {Dance, Vocal, Mental, Physical, Visual};
    for (int i = 0; i < 5; ++i)
      chart->SetVerticesPercentage(i, MasterCommonUtility::GetParamGraph(MasterCommonUtility::ParamGraphMaxType::Unit,
                                                                         values[size_t(corners[i])]));
  };
  show(_sumRadar, all);
  show(_Radar, own);
}
ACTION(LIVE_GameManager_PlayerData_GetUnitListCount, int& _Count) { _Count = PlayerDataUtility::GetUnitCount(); }
ACTION(LIVE_GameManager_PlayerData_GetUnitCount, int& _value) { _value = PlayerDataUtility::GetUnitCount(); }
ACTION(LIVE_GameManager_PlayerData_GetUnitData, int _Index, int& _UnitNo, std::string& _Name,
       std::vector<int>& _MainCardNoList, std::vector<int>& _CostumeIdList) {
  const std::vector<Api::PlayerUnit>& units = Player().UnitList;
  if (!Assert(_Index >= 0 && size_t(_Index) < units.size(), "Index is out of range.")) return;
  const Api::PlayerUnit& unit = units[size_t(_Index)];
  _UnitNo = unit.UnitNo;
  _Name = unit.Name;
  _MainCardNoList = unit.MainCardNoList;
  _CostumeIdList = unit.CostumeIdList;
}
ACTION(LIVE_GameManager_PlayerData_GetUnitName, int _UnitNo, std::string& _value) {
  _value = PlayerDataUtility::GetUnitName(_UnitNo);
}
ACTION(LIVE_GameManager_PlayerData_GetUnitNoList, std::vector<int>& _value) {
  _value = PlayerDataUtility::GetUnitNoList();
}
ACTION(LIVE_GameManager_PlayerData_GetMainCardNo, int _unitNo, std::vector<int>& _value) {
  _value = PlayerDataUtility::GetMainCardNo(_unitNo);
}
ACTION(LIVE_GameManager_PlayerData_GetAllMainCardNo, std::vector<int>& _value) {
  _value = PlayerDataUtility::GetAllMainCardNo();
}
ACTION(LIVE_GameManager_PlayerData_GetSubCardNo, int _UnitNo, AttributeType _musicAttribute, std::vector<int>& _value) {
  if (const Api::PlayerUnit* const unit = PlayerDataUtility::GetUnit(_UnitNo))
    _value = UnitUtility::SortSubCardNoList(unit->MainCardNoList, _musicAttribute);
}
ACTION(LIVE_GameManager_PlayerData_GetUnitCostumeId, int _UnitNo, std::vector<int>& _value) {
  _value = PlayerDataUtility::GetUnitCostumeId(_UnitNo);
}
ACTION(LIVE_GameManager_PlayerData_IsExistCardNoInUnit, int _cardNo, bool& _inUnit) {
  _inUnit = PlayerDataUtility::IsCardInUnit(_cardNo);
}
ACTION(LIVE_GameManager_PlayerData_IsEnableLiveStartUnit, int _unitNo, bool& _enable) {
  _enable = PlayerDataUtility::GetEnableLiveStart(_unitNo);
}
ACTION(LIVE_GameManager_PlayerData_IsEnableUnitBreakUnit, int _unitNo, bool& _enable) {
  _enable = PlayerDataUtility::GetEnableUnitBreak(_unitNo);
}
ACTION(LIVE_GameManager_PlayerData_GetExistSameMainCharacterIdUnit, int _unitNo, bool& _existSame) {
  _existSame = PlayerDataUtility::GetExistSameMainCharacterIdUnit(_unitNo);
}
}  // namespace Live
