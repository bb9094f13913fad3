// Actions that read the master data of items and gachas. If a row is missing, the variables keep their
// values.
#include "engine/machine.h"
#include "game/api/records/data/kinds.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/items.h"
#include "game/data/master/queries/strengthening.h"
#include "game/data/session/server_clock.h"

namespace Live {
// `value` is how many draws a ticket pays, or how much stamina a meal gives.
ACTION(LIVE_MasterItem_GetData, int _itemId, ItemType& _type, std::string& _name, std::string& _text, int& _eventId,
       int& _maxStackNum, int& _value) {
  const MasterItem* item = MasterItemUtility::FetchMasterItem(_itemId);
  if (!item) return;
  _type = ItemType(item->ItemType);
  _name = item->ItemName();
  _text = item->ItemText();
  _eventId = item->EventId;
  _maxStackNum = item->MaxStackNum;
  _value = item->ArgumentNum2;
}
ACTION(LIVE_MasterTitle_GetData, int _titleId, std::string& _name, std::string& _clearConditionText, int& _titleType,
       bool& _effectFlg) {
  const MasterTitle* title = MasterTitleUtility::FetchMasterTitle(_titleId);
  if (!title) return;
  _name = title->TitleName();
  _clearConditionText = title->ClearConditionText();
  _titleType = title->TitleType;
  _effectFlg = title->Effect == 1;
}
ACTION(LIVE_MasterPlayerLevel_GetData, int _level, int& _exp, int& _maxFriendCount, int& _maxStamina) {
  const MasterPlayerLevel* level = MasterPlayerLevelUtility::FetchMasterPlayerLevel(_level);
  if (!level) return;
  _exp = level->TotalExp;
  _maxFriendCount = level->MaxFriendNum;
  _maxStamina = level->MaxStaminaNum;
}

ACTION(LIVE_MasterGacha_GetData, int _gachaId, GachaType& _gachaType, int& _priority, int& _oddsTableId,
       bool& _onceDiscountFlag, bool& _scheduleDisplayFlag, int& _layoutGroupId, int& _probabilityR,
       int& _probabilitySr, int& _probabilityUr, int& _specialProbabilitySr, int& _specialProbabilityUr,
       int64_t& _startTime, int64_t& _endTime, std::string& _gachaTopDetail, std::string& _gachaInformation,
       std::string& _gachaSrInformation) {
  const MasterGacha* gacha = MasterGachaUtility::FetchOne(_gachaId, ServerClock::CurrentTimeNum());
  if (!gacha) return;
  _gachaType = GachaType(gacha->GachaType);
  _priority = gacha->Priority;
  _oddsTableId = gacha->OddsTableId;
  _onceDiscountFlag = gacha->OnceDiscountFlag;
  _scheduleDisplayFlag = gacha->ScheduleDisplayFlag;
  _layoutGroupId = gacha->LayoutGroupId;
  _probabilityR = gacha->ProbabilityR;
  _probabilitySr = gacha->ProbabilitySr;
  _probabilityUr = gacha->ProbabilityUr;
  _specialProbabilitySr = gacha->SpecialProbabilitySr;
  _specialProbabilityUr = gacha->SpecialProbabilityUr;
  _startTime = gacha->StartTime;
  _endTime = gacha->EndTime;
  _gachaTopDetail = gacha->GachaTopDetail();
  _gachaInformation = gacha->GachaInformation();
  _gachaSrInformation = gacha->GachaSrInformation();
}
}  // namespace Live
