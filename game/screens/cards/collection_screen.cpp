#include "game/screens/cards/collection_screen.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/idols.h"
#include "game/screens/photograph.h"
#include "game/sound/sound_utility.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(CardPicture)
REGISTER(CollectionCell)
REGISTER(CollectionList)
REGISTER(CollectionScreen)

using PlayerDataUtility::IsCardCollect;

// The idol's cards in the album, or those of all for 0.
static std::vector<const MasterCard*> CardsOf(int person) {
  std::vector<const MasterCard*> cards;
  for (const MasterCard& card : MasterDataDatabase::FetchAll<MasterCard>())
    if (card.AlbumFlag && (!person || card.CharacterId == person)) cards.push_back(&card);
  std::ranges::stable_sort(cards, {}, &MasterCard::AlbumSortNo);
  return cards;
}

// ---- one picture

void CardPicture::OnAwake() {
  Dialog::OnAwake();
  swap_->Clicked.Add(this, [this] {
    if (other_) Show(*other_);
  });
  save_->Clicked.Add(this, [this] { StartTask(TakePhotograph(signs_)); });
}
void CardPicture::Show(const MasterCard& card) {
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_h, {card.CardId});
  attribute_->sprite = AttributeSign(card.Attribute);
  name_->text = Idols::NameOf(card.CharacterId);
  title_->text = card.CardName();
  other_ = card.AfterEvolveId ? MasterCardUtility::FetchMasterCard(card.AfterEvolveId)
                              : MasterCardUtility::FetchBeforeEvolveMasterCard(card.CardId);
  if (other_ && !IsCardCollect(other_->CardId)) other_ = nullptr;
  swap_->Object()->Parent()->SetActive(other_);
}

// ---- the pages

void CollectionCell::Show(const MasterCard* card) {
  const bool isKnown = card && IsCardCollect(card->CardId);
  known_->SetActive(isKnown);
  unknown_->SetActive(card && !isKnown);
  if (!isKnown) return;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_sql, {card->CardId});
  frame_->sprite = CardFrame(card->CardRarity);
  plus_->SetActive(MasterCardUtility::AlreadyEvolve(card->CardRarity));
}

void CollectionList::ShowPerson(int person) {
  std::array<std::vector<const MasterCard*>, 8> kinds;  // by rarity
  for (const MasterCard* card : CardsOf(person)) kinds[size_t(card->CardRarity) - 1].push_back(card);
  const size_t most = std::ranges::max(kinds, {}, [](const auto& kind) { return kind.size(); }).size();
  std::vector<const MasterCard*> places;
  for (size_t i = 0; i < most; ++i)
    for (const size_t isEvolved : {0, 1})
      for (size_t rarity = isEvolved; rarity < kinds.size(); rarity += 2)
        places.push_back(i < kinds[rarity].size() ? kinds[rarity][i] : nullptr);
  Activate(std::move(places));
}

void CollectionScreen::Start() {
  const auto count = [](const Ref<Text>& text, int person) {
    const std::vector<const MasterCard*> cards = CardsOf(person);
    text->text = Format(
        "{0}/{1}", std::ranges::count_if(cards, [](const MasterCard* card) { return IsCardCollect(card->CardId); }),
        cards.size());
  };
  count(total_, 0);
  for (size_t i = 0; i < persons_.size(); ++i) {
    count(counts_[i], int(i) + 1);
    persons_[i]->Changed.Add(this, [this, i](bool isOn) {
      if (!isOn) return;
      Session<ShownIdol>().id = int(i) + 1;
      cards_->ShowPerson(int(i) + 1);
    });
  }
  cards_->NormalTapAction.Add(this, [this](const Ref<CollectionCell>& cell) {
    const MasterCard* const* const card = cards_->GetDataByCell(cell);
    if (isAsked_ || !card || !*card || !IsCardCollect((*card)->CardId)) return;
    isAsked_ = true;
    SoundUtility::PlaySe(SEConst::Pop);
    const Ref<CardPicture> picture = VX::VX_UI_PopupManager::CreateOncePopup<CardPicture>("screens/cards/picture");
    picture->Answered.Add(this, [this](bool) { isAsked_ = false; });
    picture->Show(**card);
    picture->Open();
  });
  persons_[size_t(Clamp(Session<ShownIdol>().id, 1, int(persons_.size()))) - 1]->SetOn(true);
}
}  // namespace Live
