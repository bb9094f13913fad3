#include "game/screens/shop/exchange_screen.h"

#include <algorithm>

#include "game/data/assets/item_picture.h"
#include "game/data/master/queries/items.h"
#include "game/data/session/server_clock.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/shop/exchange_popups.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(ExchangeCell)
REGISTER(ExchangeList)
REGISTER(HeldItem)
REGISTER(ExchangeScreen)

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

void ExchangeScreen::Start() {
  holder_ = Object()->Get<ExchangeDataholder>();
  modes_ = {tabs_, ExchangeMode::Card};
  modes_.Show(holder_->modes());
  modes_.Listen(this, [this] {
    Show();
    offers_->MoveScrollTop();
  });
  offers_->NormalTapAction.Add(this, [this](const Ref<ExchangeCell>& cell) {
    if (!offers_->GetDataByCell(cell)->IsSoldOut() && !isBusy_) holder_->OpenExchangePop(cell->Index);
  });
  holder_->Selected.Add(this, &ExchangeScreen::Ask);
  holder_->Received.Add(this, &ExchangeScreen::TellReceived);
  MessageManager::Instance()->Changed.Add(this, &ExchangeScreen::Show);
  ServerClock::HourTurned.Add(this, &ExchangeScreen::Show);
  StartTask(Load());
}
Task ExchangeScreen::Load() {
  co_await holder_->RefreshDataList();
  waiting_->SetActive(false);
  Show();
}
void ExchangeScreen::Show() {
  if (waiting_->IsActive()) return;
  holder_->FilterData();
  const std::vector<ExchangeData>& offers = holder_->DataList();
  ShowHeld(offers);
  empty_->SetActive(offers.empty());
  offers_->Refill(offers);
}
// The first kinds of prices; the others are told where one pays.
void ExchangeScreen::ShowHeld(const std::vector<ExchangeData>& offers) {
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

void ExchangeScreen::Ask() {
  const ExchangeData& offer = *holder_->selectedData;
  SoundUtility::PlaySe(SEConst::Pop);
  const bool isCard = offer.Reward().itemType == ItemType::Card;
  if (isCard) VX::VX_UI_PopupManager::CreateOncePopup<ExchangeCardPopup>("dialogs/exchange-card")->Open(this, offer);
  else VX::VX_UI_PopupManager::CreateOncePopup<ExchangeItemPopup>("dialogs/exchange-item")->Open(this, offer);
}
void ExchangeScreen::Exchange(const ExchangeData& offer) {
  if (isBusy_) return;
  holder_->selectedData = offer;
  StartTask(Pay());
}
Task ExchangeScreen::Pay() {
  const Raised busy(isBusy_);
  co_await holder_->Exchange();
  if (holder_->IsPaid()) TellReceived();
  co_await Load();
}
void ExchangeScreen::TellReceived() {
  ItemDataSimple reward = holder_->selectedData->Reward();
  reward.itemCount *= holder_->selectedData->FeatureExchangeCount;
  VX::VX_UI_PopupManager::CreateOncePopup<ExchangeReceivedPopup>("dialogs/exchange-received")->Open(reward);
}
}  // namespace Live
