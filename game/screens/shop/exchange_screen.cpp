#include "game/screens/shop/exchange_screen.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/items.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/shop/exchange_popups.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(ExchangeCell)
REGISTER(ExchangeList)
REGISTER(HeldItem)
REGISTER(ExchangeDataholder)

static void ShowItem(const Ref<VX::VX_ImageCustom>& picture, const ItemDataSimple& item) {
  ImageUtility::LoadAsset(picture, ImageUtility::ImageType::item_m, {int(item.itemType), item.itemId});
}

// Goods hang from the five lines, one for each column.
void ExchangeCell::Show(int index, const ExchangeData& offer) {
  constexpr int columns = 5;
  constexpr float first = 94, step = 13, between = 40, inside = 16;
  const int column = index % columns;
  cord_->color = knot_->color = Look::lines[column];
  const float length = (index < columns ? first - step * float(column) : between) + inside;
  const Ref<GameObject> cord = cord_->Object();
  cord->localPosition.y += (length - cord->size.y) / 2;  // it grows upwards
  cord->size.y = length;

  const ItemDataSimple reward = offer.Reward(), price = offer.Price();
  ShowItem(picture_, reward);
  name_->text = ItemUtility::ToOneItemText(reward);
  if (reward.itemCount > 1) name_->text += Format(" ×{0:N0}", reward.itemCount);
  const bool isSoldOut = offer.IsSoldOut(), isDear = offer.Held() < price.itemCount;
  stock_->Object()->Parent()->SetActive(!offer.NoLimit());
  stock_->text = Format("{0}/{1}", offer.Stock(), offer.masterExchange->ExchangeLimit);
  face_->color = isSoldOut ? FindColor("empty") : kWhite;
  picture_->color.a = isSoldOut ? 0.45f : 1;
  price_->Object()->SetActive(!isSoldOut);
  soldOut_->SetActive(isSoldOut);
  price_->color = FindColor(isDear ? "poppy-inset" : "lemon-inset");
  priceText_->text = Format("{0:N0}", price.itemCount);
  priceText_->color = isDear ? FindColor("poppy-deep") : Color(Look::ink);
  ShowItem(coin_, price);
}

void ExchangeDataholder::Start() {
  const ExchangeMode wanted = std::exchange(DataManager::Instance()->FocusExchangeMode, ExchangeMode::None);
  if (wanted != ExchangeMode::None) mode_ = wanted;
  tabs_[size_t(mode_) - 1]->SetOn(true);
  for (size_t i = 0; i < tabs_.size(); ++i)
    tabs_[i]->Changed.Add(this, [=, this](bool isOn) {
      if (!isOn) return;
      mode_ = ExchangeMode(i + 1);
      Show();
    });
  offers_->NormalTapAction.Add(this, [this](const Ref<ExchangeCell>& cell) {
    const ExchangeData offer = *offers_->GetDataByCell(cell);
    if (offer.IsSoldOut() || isBusy_) return;
    SoundUtility::PlaySe(SEConst::Pop);
    const bool isCard = offer.Reward().itemType == ItemType::Card;
    if (isCard) VX::VX_UI_PopupManager::CreateOncePopup<ExchangeCardPopup>("dialogs/exchange-card")->Open(this, offer);
    else VX::VX_UI_PopupManager::CreateOncePopup<ExchangeItemPopup>("dialogs/exchange-item")->Open(this, offer);
  });
  MessageManager::Instance()->Changed.Add(this, &ExchangeDataholder::Show);
  StartTask(Load());
}

// How often offers were used. A refusal leaves what was known.
Task ExchangeDataholder::Load() {
  co_await ApiCallManager::Instance()->ExchangeStatus([this](const Api::ResponseExchangeStatus& answer) {
    used_ = answer.ExchangeCountList.value_or(std::vector<Api::ExchangeCountLimit>());
  });
  waiting_->SetActive(false);
  Show();
}
void ExchangeDataholder::Show() {
  if (waiting_->IsActive()) return;
  std::vector<ExchangeData> offers = ExchangeUtility::Offers(mode_, used_, DataManager::Instance()->CurrentTimeNum());
  ShowHeld(offers);
  empty_->SetActive(offers.empty());
  offers_->Activate(std::move(offers));
}
// The first kinds of prices; the others are told where one pays.
void ExchangeDataholder::ShowHeld(const std::vector<ExchangeData>& offers) {
  std::vector<std::pair<ItemType, int>> kinds;
  for (const ExchangeData& offer : offers) {
    const std::pair kind(offer.Price().itemType, offer.Price().itemId);
    if (!std::ranges::count(kinds, kind)) kinds.push_back(kind);
  }
  for (size_t i = 0; i < held_.size(); ++i) {
    held_[i]->Object()->SetActive(i < kinds.size());
    if (i >= kinds.size()) continue;
    const auto [type, id] = kinds[i];
    ShowItem(held_[i]->picture, {type, id, 1});
    held_[i]->count->text = Format("{0:N0}", ItemUtility::GetPlayerItem(type, id).Count);
  }
}

void ExchangeDataholder::Exchange(const ExchangeData& offer, int times) {
  if (!isBusy_ && times > 0) StartTask(Pay(offer, times));
}
Task ExchangeDataholder::Pay(ExchangeData offer, int times) {
  const Raised busy(isBusy_);
  isPaid_ = false;
  co_await ApiCallManager::Instance()->ExchangeExchange(
      *offer.masterExchange, times, [this](const Api::ResponseExchangeExchange&) { isPaid_ = true; });
  if (isPaid_) {
    ItemDataSimple reward = offer.Reward();
    reward.itemCount *= times;
    VX::VX_UI_PopupManager::CreateOncePopup<ExchangeReceivedPopup>("dialogs/exchange-received")->Open(reward);
  }
  co_await Load();
}
}  // namespace Live
