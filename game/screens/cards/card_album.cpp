#include "game/screens/cards/card_album.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/visitor.h"

namespace Live {
REGISTER(AlbumCell)
REGISTER(CardAlbum)

Ref<Sprite> AttributeSign(int attribute) {
  constexpr const char* names[] = {"sharp", "flat", "natural"};
  return BuiltIn<Sprite>(std::string("look/parts/attr-") + names[attribute - 1]);
}

void AlbumCell::Show(const OwnedCard& card) {
  constexpr const char* frames[] = {"n", "r", "sr", "ur"};
  const MasterCard& master = *card.master;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_sql, {master.CardId});
  frame_->sprite = BuiltIn<Sprite>(std::string("look/parts/card-") + frames[(master.CardRarity - 1) / 2]);
  attribute_->sprite = AttributeSign(master.Attribute);
  plus_->SetActive(MasterCardUtility::AlreadyEvolve(master.CardRarity));
  level_->text = Format("<size=14><color=#4C6B75>Lv.</color></size>{0}", card.level);
}

// All cards of the game in turn, some of them grown.
static std::vector<std::shared_ptr<OwnedCard>> MakeCards(int number) {
  const std::vector<MasterCard>& all = MasterDataDatabase::FetchAll<MasterCard>();
  std::vector<std::shared_ptr<OwnedCard>> cards;
  for (int i = 0; i < number && !all.empty(); ++i) {
    const auto card = std::make_shared<OwnedCard>(OwnedCard{.number = i, .master = &all[size_t(i) * 7 % all.size()]});
    card->level = 1 + i * 37 % 997 % card->MaxLevel();
    card->limitBreak = i * 13 % 7 % (card->MaxLimitBreak() + 1);
    card->skillLevel = 1 + i * 11 % 10;
    card->Measure();
    cards.push_back(card);
  }
  return cards;
}

void CardAlbum::Start() {
  auto& visitor = *Visitor::Instance();
  if (visitor.cards.empty()) visitor.cards = MakeCards(number_);
  for (size_t i = 0; i < persons_.size(); ++i)
    persons_[i]->Changed.Add(this, [this, i](bool isOn) {
      if (!isOn) return;
      Visitor::Instance()->choice.person = int(i);
      Rearrange();
    });
  order_->Clicked.Add(this, [this] {
    bool& isRising = Visitor::Instance()->choice.isRising;
    isRising = !isRising;
    Rearrange();
  });
  Spread();
  const vec2 position = visitor.albumPosition;
  Activate(visitor.cards);
  persons_[size_t(visitor.choice.person)]->SetOn(true);
  Rearrange();
  SetScrollPosition(position, true);
}

// Whatever the width, the cards reach from one margin to the other.
int CardAlbum::MaxSubCellCount() const {
  constexpr float least = 16;
  return std::max(1, int((Object()->Area().size.x + least) / (CellBase()->Size().x + least)));
}
void CardAlbum::Spread() {
  const int cells = MaxSubCellCount();
  const float room = Object()->Area().size.x - float(cells) * CellBase()->Size().x;
  paddingCellPosition.x = room / float(std::max(cells - 1, 1));
}
void CardAlbum::LateUpdate() {
  Spread();
  Base::LateUpdate();
  Visitor::Instance()->albumPosition = GetScrollPosition();
}

std::vector<std::shared_ptr<OwnedCard>> CardAlbum::SortData(std::vector<std::shared_ptr<OwnedCard>> cards) {
  const CardChoice& choice = Visitor::Instance()->choice;
  std::erase_if(cards, [&](const auto& card) { return !choice.Shows(*card); });
  const auto rank = [&](const auto& card) {
    const auto [first, second] = choice.Rank(*card);
    return choice.isRising ? std::tuple(first, second, card->number) : std::tuple(-first, -second, card->number);
  };
  std::ranges::sort(cards, {}, rank);
  return cards;
}
void CardAlbum::Rearrange() {
  constexpr const char* names[] = {"WRD70050029", "WRD70050028", "WRD70050017", "WRD70020001", "WRD70050025",
                                   "WRD70050020", "WRD70050021", "WRD70050022", "WRD70050023", "WRD70050024"};
  const CardChoice& choice = Visitor::Instance()->choice;
  sortName_->text = MessageManager::Instance()->GetRawMessage(names[size_t(choice.key)]);
  Turn(arrow_, {0, 0, choice.isRising ? 180.0f : 0.0f}, 0.16f, Ease::OutCubic);
  filters_->Object()->Parent()->SetActive(choice.Filters());
  filters_->text = std::to_string(choice.Filters());
  RefreshCellData();
  MoveScrollTop();
}
void CardAlbum::OnSortData() { count_->text = Format("{0:N0}", DataSortList().size()); }
}  // namespace Live
