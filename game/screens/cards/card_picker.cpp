#include "game/screens/cards/card_picker.h"

#include <algorithm>

#include "game/data/player/player_data_utility.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(UnitCardList)
REGISTER(UnitCardPopup)

void UnitCardPopup::Open(AttributeType music, std::function<void(int cardNo)> choose) {
  std::vector<CardPair> cards = UnitUtility::CreateCardPairListByPlayerCardList(PlayerDataUtility::GetPlayerCardList());
  std::ranges::stable_sort(cards, std::greater(), [=](const CardPair& card) {
    return PlayerDataUtility::GetCardParam(card.playerCard, true, music)[size_t(CardParameterType::All)];
  });
  Open(std::move(cards), std::move(choose));
}
void UnitCardPopup::Open(std::vector<CardPair> cards, std::function<void(int cardNo)> choose) {
  cards_->NormalTapAction.Add(this, [this, choose = std::move(choose)](const Ref<AlbumCell>& cell) {
    if (CurrentState() != PopupState::Active) return;
    SoundUtility::PlaySe(SEConst::Decision);
    choose(cards_->GetDataByCell(cell)->playerCard.CardNo);
    Close();
  });
  for (size_t i = 0; i < persons_.size(); ++i) {
    std::vector<CardPair> own = cards;
    std::erase_if(own, [i](const CardPair& card) { return i && card.masterCard->CharacterId != int(i); });
    persons_[i]->isUsable = !own.empty();
    persons_[i]->Changed.Add(this, [this, own = std::move(own)](bool isOn) {
      if (isOn) cards_->Activate(own);
    });
  }
  cards_->Activate(std::move(cards));
  Open();
}
}  // namespace Live
