// Actions of state machines for scouts. The words for an offer use the view on the machine's object or above it.
#include <algorithm>

#include "engine/machine.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/gacha/gacha_info_view.h"
#include "game/screens/gacha/gacha_page_popups.h"
#include "game/screens/gacha/gacha_setting.h"
#include "game/screens/gacha/gacha_setting_popup.h"
#include "game/ui/then.h"

namespace Live {
using Api::GachaSchedule;

// ---- the offer

static Ref<GachaInfoViewDataManager> ViewOf(const Ref<GameObject>& object) {
  return object ? object->GetAbove<GachaInfoViewDataManager>() : nullptr;
}
// Without an offer, the variables of the machine stay as they are.
static void With(const Ref<GameObject>& object, const auto& use) {
  // `use` runs at once and only if the view, its offer and the logic for it are all there. That is
  // why the actions below may capture their variables by reference and use both arguments without
  // checks.
  if (const auto view = ViewOf(object); view && view->GachaData() && view->GachaPrepareProcessLogic())
    use(*view->GachaData(), *view->GachaPrepareProcessLogic());
}

// The flags are numbers in the record, and only 1 counts as true. The two texts are looked up by
// their ids, so the machine gets words and not numbers.
ACTION(LIVE_GachaInfoView_GetScheduleData, int& gachaId, GachaType& gachaType, int& priority, bool& srFlag,
       bool& onceDiscountFlag, bool& scheduleDisplayFlag, int64_t& startTime, int64_t& endTime,
       std::string& gachaTopDetail, std::string& gachaInformation) {
  With(Object(), [&](const GachaSchedule& gacha, auto&) {
    gachaId = gacha.GachaId;
    gachaType = GachaType(gacha.GachaType);
    priority = gacha.Priority;
    srFlag = gacha.SRFlag == 1;
    onceDiscountFlag = gacha.OnceDiscountFlag == 1;
    scheduleDisplayFlag = gacha.ScheduleDisplayFlag == 1;
    startTime = gacha.StartTime;
    endTime = gacha.EndTime;
    gachaTopDetail = TextOf(gacha.MbGachaTopDetailId);
    gachaInformation = TextOf(gacha.MbGachaInformationId);
  });
}
// Members of the server's record go into the variables that are called like them.
ACTION(LIVE_GachaInfoView_GetGachaData, const std::vector<AnyVariable>& getGachaDatas) {
  With(Object(), [&](const GachaSchedule& gacha, auto&) {
    // The name of the variable in the machine selects the member, so renaming a variable changes
    // what it receives. Assigning writes into the variable that the entry refers to, which works
    // although the list is const.
    for (const AnyVariable& variable : getGachaDatas) variable = GetMember(gacha, variable.VariableName().Text());
  });
}
// The logic that belongs to the offer answers here and in the next three actions, so the result
// can differ between kinds of offers for the same button.
ACTION(LIVE_GachaInfoView_GetLotType, GachaButtonType buttonType, GachaLotType& getLotType) {
  With(Object(), [&](auto& gacha, auto& logic) { getLotType = logic.GetLotType(gacha, buttonType); });
}
ACTION(LIVE_GachaInfoView_GetHaveCost, GachaLotType lotType, int& haveCost) {
  With(Object(), [&](auto& gacha, auto& logic) { haveCost = logic.GetHaveCost(gacha, lotType); });
}
ACTION(LIVE_GachaInfoView_GetLotCount, GachaButtonType buttonType, int& getLotCount) {
  With(Object(), [&](auto& gacha, auto& logic) { getLotCount = logic.GetLotCount(gacha, buttonType); });
}
ACTION(LIVE_GachaInfoView_GetNeedLotCost, GachaButtonType buttonType, int& getNeedLotCost) {
  With(Object(), [&](auto& gacha, auto& logic) { getNeedLotCost = logic.GetNeedLotCost(gacha, buttonType); });
}
// The price follows from the kind and the number of draws given here, not from a button. The offer
// itself is not used, but With still demands one, so without it the variable keeps its value.
ACTION(LIVE_GachaInfoView_GetNeedLotCost_Manual, GachaLotType lotType, int lotCount, int& getNeedLotCost) {
  With(Object(), [&](auto&, auto& logic) { getNeedLotCost = logic.GetNeedLotCost(lotType, lotCount); });
}
// Asks only for the view and leaves all else to it. Nothing is sent from here, neither when the
// draw begins nor when there is no view.
ACTION(LIVE_GachaInfoView_ExecuteLot, GachaButtonType buttonType) {
  if (const auto view = ViewOf(Object())) view->GachaLot(buttonType);
}
ACTION(LIVE_GachaInfoView_GetLastLotData, int& gachaId, GachaType& gachaType, GachaButtonType& gachaButtonType,
       EventName existEvent, EventName notExistEvent) {
  // Starts with the negative answer, so that a missing offer and a missing last draw both lead to
  // it.
  EventName answer = notExistEvent;
  With(Object(), [&](auto&, const GachaPrepareProcess& logic) {
    // Leaves only the lambda. The event below is still sent, and the variables keep their values.
    if (!logic.LastLotData) return;
    gachaId = logic.LastLotData->gachaData.GachaId;
    gachaType = GachaType(logic.LastLotData->gachaData.GachaType);
    gachaButtonType = logic.LastLotData->buttonType;
    answer = existEvent;
  });
  // Sent once and at the end, when the variables are already filled for the state that follows.
  Send(answer);
}

// Opens the view for an offer from the player's list. The success event comes from the callback
// given to the view, not as soon as ActivateView returns, so the machine stays in its state until
// then.
STAYING_ACTION(LIVE_GachaInfoView_ActivateManager, OwnerObject infoViewDataManager, int gachaId, GachaType gachaType,
               EventName successEvent, EventName failedEvent) {
  const auto& gachas = Player().GachaScheduleList;
  const auto gacha = std::ranges::find(gachas, gachaId, &GachaSchedule::GachaId);
  const auto view = infoViewDataManager.Get<GachaInfoViewDataManager>();
  // The logic is chosen by the type given here and not by the one in the record, so `gachaId` and
  // `gachaType` have to belong together.
  const auto logic = GachaUtility::GetPrepareProcessLogic(gachaType);
  // The search gives the end of the list for an unknown id, so this has to be checked before the
  // offer is read. If the view, the logic or the offer is missing, the failure event is sent at
  // once.
  if (view && logic && gacha != gachas.end())
    return view->ActivateView(*gacha, logic, While(this, [=, this] { Send(successEvent); }));
  LogError("Not found Data. <GachaId : {0}> <GachaType : {1}>", gachaId, NameOf(gachaType));
  Send(failedEvent);
}
// Offers the last draw again.
STAYING_ACTION(LIVE_GachaInfoView_ActivateManagerByLastLotData, OwnerObject infoViewDataManager, EventName successEvent,
               EventName failedEvent) {
  // Offer and logic come from the holder and not from the player's list, so the offer need not be
  // in that list any more. Both must have been stored, or the failure event is sent.
  const Ref<GachaDataHolder> last = GachaDataHolder::Instance();
  const auto view = infoViewDataManager.Get<GachaInfoViewDataManager>();
  if (view && last->lastGachaScheduleData && last->lastGachaPrepareProcessLogic)
    return view->ActivateView(*last->lastGachaScheduleData, last->lastGachaPrepareProcessLogic,
                              While(this, [=, this] { Send(successEvent); }));
  LogError("Not found LastLotData");
  Send(failedEvent);
}

// ---- options

ACTION(LIVE_GachaSetting_GetSkipStagingFlag, bool& _skipStagingFlag) {
  _skipStagingFlag = GachaSettingUtility::GachaSettingData().skipStagingFlag;
}
ACTION(LIVE_GachaSetting_SetSkipStagingFlag, bool _skipStagingFlag) {
  // Changes the settings in memory first, because Save comes after it and has to find the new
  // value.
  GachaSettingUtility::GachaSettingData().skipStagingFlag = _skipStagingFlag;
  LocalDataManager::Instance()->Save();
}
// The card that the player has chosen to learn from others, before he saves his options.
ACTION(LIVE_GachaTmpSetting_GetBaseCardNo, int& _baseCardNo) {
  // Either the edited copy or its data for strengthening can be missing. Both cases give 0, so the
  // variable does not keep the number of an earlier card.
  const auto& edited = GachaSettingUtility::TempGachaSettingData();
  _baseCardNo = edited && edited->TempStrengthenData() ? edited->TempStrengthenData()->AutoStrengthenBaseCardNo : 0;
}
// Replaces the whole data for strengthening in the edited copy with data made from this card
// alone. Without such a copy nothing happens, and nothing is saved here.
ACTION(LIVE_GachaTmpSetting_SetBaseCardNo, int _baseCardNo) {
  if (auto& edited = GachaSettingUtility::TempGachaSettingData())
    edited->SetTempStrengthenData(GachaAutoStrengthenData{_baseCardNo});
}
STAYING_ACTION(LIVE_GachaSetting_ConfirmBaseCardPopup_Open, OwnerObject _popupObjct, int _cardNo,
               EventName _decideEvent, EventName _cancelEvent) {
  const auto popup = _popupObjct.Get<GachaSettingConfirmBaseCardPopup>();
  // Without a popup nobody could answer, so this counts as cancelling and the machine does not
  // wait forever.
  if (!popup) return Send(_cancelEvent);
  popup->Open(_cardNo, While(this, [=, this](bool isDecided) { Send(isDecided ? _decideEvent : _cancelEvent); }));
}

// ---- where to go

ACTION(LIVE_GachaData_SetFocusGachaId, int _focusGachaId) { Session<FocusData>().FocusGachaId = _focusGachaId; }
// This and the next action only open their popup and do not wait until it is closed. If the object
// has no such popup, nothing happens and no event tells of it.
ACTION(LIVE_GachaDetailPopup_Open, OwnerObject gachaDetailPopup, int gachaId) {
  if (const auto popup = gachaDetailPopup.Get<GachaDetailPopup>()) popup->Open(gachaId);
}
ACTION(LIVE_GachaRatePopup_Open, OwnerObject gachaRatePopup, int gachaId) {
  if (const auto popup = gachaRatePopup.Get<GachaRatePopup>()) popup->Open(gachaId);
}
}  // namespace Live
