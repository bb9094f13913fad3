#include "game/screens/shop/exchange_popups.h"

#include "engine/assets.h"
#include "game/app/flow/game_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/assets/item_picture.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/items.h"
#include "game/screens/idols.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(ExchangeItemPopup)
REGISTER(ExchangeCardPopup)
REGISTER(ExchangeReceivedPopup)

void ExchangePopupBase::Open(Ref<ExchangeScreen> shop, const ExchangeData& offer) {
  offer_ = offer;
  ShowItem(coin_, offer.Price());
  const auto limit = ExchangeLimitType(offer.masterExchange->LimitType);
  period_->text = offer.NoLimit() ? "" : ExchangeUtility::GetResetTimingString(limit);
  ShowOffer();
  Choose(1);
  Answered.Add(this, [=, this](bool isYes) {
    if (isYes && shop) shop->Exchange(offer_);
  });
  Open();
}
// The dialog also opens for offers that the player cannot pay, to show the missing amount.
void ExchangePopupBase::Choose(int times) {
  const int planned = offer_.FeatureExchangeCount = offer_.Possible(times);
  const int held = offer_.Held(), price = offer_.Price().itemCount;
  held_->text = Format("{0:N0}", held);
  const int rest = held - std::max(planned, 1) * price;
  rest_->text = rest < 0 ? Format(TextOf("Shop.Missing"), Format("{0:N0}", -rest)) : Format("{0:N0}", rest);
  rest_->Object()->Parent()->Child("Icon")->SetActive(rest >= 0);  // the missing amount is nothing that comes
  rest_->color = FindColor(planned ? "ink" : "poppy-deep");
  stock_->text = offer_.NoLimit() ? "" : Format(TextOf("WRD70080006"), offer_.Stock());
  Object()->GetBelow("Yes")->Get<Button>()->isUsable = planned > 0;
}

void ExchangeItemPopup::ShowOffer() {
  const ItemDataSimple reward = offer_.Reward(), price = offer_.Price();
  ShowItem(reward_, reward);
  giveName_->text = ItemUtility::ToOneItemText(price);
  getName_->text = ItemUtility::ToOneItemText(reward);
  minus_->onCount.Add(this, [this] { Change(-1); });
  plus_->onCount.Add(this, [this] { Change(1); });
  most_->Clicked.Add(
      this, [this] { Change(offer_.Possible(std::numeric_limits<int>::max()) - offer_.FeatureExchangeCount); });
}
void ExchangeItemPopup::Change(int by) { Choose(std::max(1, offer_.FeatureExchangeCount + by)); }
void ExchangeItemPopup::Choose(int times) {
  Base::Choose(times);
  const int planned = offer_.FeatureExchangeCount, shown = std::max(planned, 1);
  give_->text = Format("×{0:N0}", shown * offer_.Price().itemCount);
  get_->text = Format("×{0:N0}", shown * offer_.Reward().itemCount);
  number_->text = Format("{0}", shown);
  minus_->isUsable = planned > 1;
  plus_->isUsable = offer_.Possible(planned + 1) > planned;
}

void ExchangeCardPopup::ShowOffer() {
  const ItemDataSimple reward = offer_.Reward();
  cost_->text = Format("−{0:N0}", offer_.Price().itemCount);
  cards_->text = Format("{0}", ItemUtility::GetPlayerItem(ItemType::Card, reward.itemId).Count);
  const MasterCard* const card = MasterDataDatabase::FetchOne<&MasterCard::CardId>(reward.itemId);
  if (!card) return;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {card->CardId});
  frame_->sprite = CardFrame(card->CardRarity);
  rarity_->sprite = RarityBadge(card->CardRarity);
  attribute_->sprite = AttributeSign(card->Attribute);
  name_->text = card->CardName();
  member_->text = Idols::NameOf(card->CharacterId);
}

void ExchangeReceivedPopup::Open(const ItemDataSimple& reward) {
  ShowItem(item_, reward);
  number_->text = Format("×{0:N0}", reward.itemCount);
  words_->text = Format(TextOf("WRD70080032"), ItemUtility::ToOneItemText(reward));
  Answered.Add(this, [](bool isGoing) {
    if (isGoing) GameManager::Instance()->ChangeScene("PresentScene");
  });
  Open();
}
}  // namespace Live
