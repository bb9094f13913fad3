#include "game/screens/gacha/gacha_info_view.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/data/assets/item_picture.h"
#include "game/data/player/events/gacha_data.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/gacha/gacha_cost_popup.h"
#include "game/screens/gacha/gacha_data_holder.h"
#include "game/screens/gacha/gacha_setting.h"
#include "game/screens/shop/card_room_popup.h"
#include "game/sound/sound_system.h"
#include "game/ui/core_logic.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(GachaInfoViewDataManager)
REGISTER(GachaLotButton)

// ---- the offer

void GachaInfoViewDataManager::ActivateView(const Api::GachaSchedule& gachaData,
                                            std::shared_ptr<GachaPrepareProcess> logic,
                                            std::function<void()> complete) {
  gachaData_ = gachaData;
  logic_ = std::move(logic);
  UpdateView(std::move(complete));
}
void GachaInfoViewDataManager::UpdateView(std::function<void()> complete) {
  Updated();
  update_.Stop();
  update_ = StartTask([=, this]() -> Task {
    for (const Ref<Machine>& machine : Object()->GetAllBelow<Machine>()) {
      co_await Until([=] { return !machine || !machine->Object()->IsActiveInHierarchy() || machine->State() != Id(); });
      if (machine) VX::CoreLogic::BroadcastEventToTarget(machine, "Gacha/InfoView/Update");
    }
    if (complete) complete();
  });
}

// ---- the draw

void GachaInfoViewDataManager::GachaLot(GachaButtonType buttonType) {
  if (gachaData_ && logic_ && !isDrawing_) StartTask(Lot(buttonType));
}

Task GachaInfoViewDataManager::Lot(GachaButtonType buttonType) {
  const Raised drawing(isDrawing_);
  const Api::GachaSchedule gacha = *gachaData_;
  const std::shared_ptr<GachaPrepareProcess> logic = logic_;
  logic->LastLotData = {gacha, buttonType};
  co_await Confirm(buttonType);
  if (!isAgreed_) {
    onLotEndEvent();
    co_return;
  }

  const GachaType type{gacha.GachaType};
  const GachaLotType lotType = logic->GetLotType(gacha, buttonType);
  Answer<Api::SimpleResponseGachaLot> answer;
  co_await ApiCallManager::Instance()->GachaLot(
      {gacha.GachaId, type, GachaUtility::GetCostTypeByLotType(type, lotType), lotType,
       logic->GetLotCount(gacha, buttonType), logic->GetHaveCost(gacha, lotType),
       logic->GetNeedLotCost(gacha, buttonType)},
      [keep = std::function<void(Api::SimpleResponseGachaLot)>(answer)](const auto& drawn) { keep(drawn); });
  const Api::SimpleResponseGachaLot drawn = answer.Result();
  if (drawn.LotResultList.empty()) {  // the server has refused, and the player knows why
    onLotEndEvent();
    co_return;
  }
  std::vector<int> cards;
  for (const Api::GachaLotResult& result : drawn.LotResultList)
    if (ItemType(result.Type) == ItemType::Card) cards.push_back(result.Id);
  co_await SoundSystem::Manager()->CheckCardVoiceDownload(cards);

  onLotEndEvent();
  const Ref<GachaDataHolder> holder = GachaDataHolder::Instance();
  holder->latestGachaResultData = drawn;
  holder->lastGachaScheduleData = gacha;
  holder->lastGachaPrepareProcessLogic = logic;
  GameManager::Instance()->ChangeScene(GachaSettingUtility::GachaSettingData().skipStagingFlag ? "GachaResultScene"
                                                                                               : "GachaStagingScene");
}

static Task TellOver() {
  Answer<> read;
  CommonPopup::Create()->Tell(TextOf("WRD3115003E_TITLE"), TextOf("WRD3115003E"), read);
  co_await read;
}

// Explains why the draw is impossible, or asks for the price. The last question is about cards that it would use up.
Task GachaInfoViewDataManager::Confirm(GachaButtonType buttonType) {
  isAgreed_ = false;
  const Api::GachaSchedule gacha = *gachaData_;
  const std::shared_ptr<GachaPrepareProcess> logic = logic_;
  if (!GachaUtility::IsOn(gacha.GachaId)) {
    co_await TellOver();
    co_return;
  }
  const int count = logic->GetLotCount(gacha, buttonType), space = PlayerDataUtility::GetPlayerCardBoxSpace();
  if (!count) co_return;
  if (space < count) {
    co_await OfferCardRoom(TextOf("Scout.NoRoom"), Format(TextOf("Scout.Room"), space));
    co_return;
  }

  const GachaLotType lotType = logic->GetLotType(gacha, buttonType);
  const GachaConfirmCostPopup::Question question{gacha, lotType, count, logic->GetHaveCost(gacha, lotType),
                                                 logic->GetNeedLotCost(gacha, buttonType)};
  Answer<bool> pays;
  VX::VX_UI_PopupManager::CreateOncePopup<GachaConfirmCostPopup>("dialogs/gacha-cost")->Open(question, pays);
  if (!co_await pays) co_return;
  if (!question.IsEnough()) {
    GameManager::Instance()->ChangeScene("StonesScene");
    co_return;
  }
  if (GachaSettingUtility::IsWarningGachaSetting()) {
    Answer<bool> isSure;
    GachaSettingUtility::OpenWarningGachaSettingPopup(isSure);
    if (!co_await isSure) co_return;
  }
  isAgreed_ = true;
}

// ---- a button

ItemDataSimple GachaUtility::GetCostItem(const Api::GachaSchedule& gacha, GachaLotType lotType) {
  const GachaType type{gacha.GachaType};
  switch (GetCostTypeByLotType(type, lotType)) {
    case GachaCostType::Friend: return {ItemType::FriendPoint, 1, 1};
    case GachaCostType::Discount: return {ItemType::PaidMoney, 1, 1};
    case GachaCostType::Ticket: {
      const auto ticket = GetGachaTicketItemData(type, gacha.GachaId, lotType == GachaLotType::TicketTen ? 10 : 1);
      return {ItemType::GachaTicket, ticket ? ticket->ItemId : 0, 1};
    }
    default: return {ItemType::PaidMoneyFree, 1, 1};
  }
}

void GachaLotButton::Awake() {
  view_ = Object()->GetAbove<GachaInfoViewDataManager>();
  view_->Updated.Add(this, &GachaLotButton::Show);
  Object()->Get<Button>()->Clicked.Add(this, [this] { view_->GachaLot(button_); });
}
// The result only offers as many cards as there were.
bool GachaLotButton::IsOther(const GachaPrepareProcess& logic) const {
  if (!isAgain || !logic.LastLotData) return false;
  const GachaButtonType last = logic.LastLotData->buttonType;
  const bool wasMultiple = last == GachaButtonType::Multiple || last == GachaButtonType::TicketMultiple;
  return wasMultiple != (kind == Kind::Multiple);
}
void GachaLotButton::Show() {
  const Api::GachaSchedule& gacha = *view_->GachaData();
  const GachaPrepareProcess& logic = *view_->GachaPrepareProcessLogic();
  const bool isFixed = gacha.GachaType == int(GachaType::Friend) || gacha.GachaType == int(GachaType::Ticket);
  button_ = kind == Kind::Discount ? GachaButtonType::OnceDiscount : logic.ButtonFor(gacha, kind == Kind::Multiple);
  const int count = kind == Kind::Discount && isFixed ? 0 : logic.GetLotCount(gacha, button_);
  Object()->SetActive(count > 0 && !IsOther(logic));
  if (!Object()->IsActive()) return;

  const GachaLotType lotType = logic.GetLotType(gacha, button_);
  const ItemDataSimple coin = GachaUtility::GetCostItem(gacha, lotType);
  const int cost = logic.GetNeedLotCost(gacha, button_);
  if (kind != Kind::Discount) {
    const char* const usual = isAgain      ? count == 1 ? "WRD70070009" : "WRD70070012"
                              : count == 1 ? "WRD70070001"
                                           : "WRD70070002";
    name_->text =
        count == 1 || count == 10 ? TextOf(usual) : Format(TextOf(isAgain ? "Scout.Again" : "Scout.Times"), count);
  }
  ShowItem(coin_, coin);
  price_->text = Format("{0:N0}", cost);
  if (special_) special_->SetActive(gacha.SRFlag && count == 10 && button_ == GachaButtonType::Multiple);
}
}  // namespace Live
