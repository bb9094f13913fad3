/*
 * Fills a scrolling album with cards, and filters and sorts them by the choices kept in Flow. The
 * toggles and buttons change those choices and call Rearrange, while SortData reads them.
 * LateUpdate keeps the scroll position there as well, so that a later Start can return to it.
 */
#include "game/gallery/flow/card_album.h"

#include <algorithm>

#include "game/gallery/flow/flow.h"

namespace Gallery {
REGISTER(AlbumCell)
REGISTER(CardAlbum)

std::string CardInfo::Picture(const std::string& kind) const {
  return Format("card/card_{0}/card_{0}_{1:00000000}", kind, id);
}
Ref<Sprite> AttributeSign(int attribute) {
  // attribute has to be 1, 2 or 3, as it picks a name directly.
  constexpr const char* names[] = {"sharp", "flat", "natural"};
  return BuiltIn<Sprite>(std::string("look/parts/attr-") + names[attribute - 1]);
}

void AlbumCell::Show(const CardInfo& card, int itsLevel) {
  constexpr const char* frames[] = {"n", "r", "sr", "ur"};
  picture->LoadAsset(card.Picture("sql"), "");
  // Two rarities share a frame, and the plus tells them apart: 3 and 4 both take "r", but only 4
  // shows the plus.
  frame->sprite = BuiltIn<Sprite>(std::string("look/parts/card-") + frames[(card.rarity - 1) / 2]);
  attribute->sprite = AttributeSign(card.attribute);
  plus->SetActive(card.rarity % 2 == 0);
  level->text = Format("<size=14><color=#4C6B75>Lv.</color></size>{0}", itsLevel);
}

void CardAlbum::Start() {
  std::vector<OwnedCard> cards;
  // The cards are made up by rule, the same ones each time. Card 30 with a highest level of 60
  // gets 1110 % 997 = 113, 113 % 60 = 53, so level 54. infos must not be empty, nor any
  // highestLevel 0.
  for (int i = 0; i < number; ++i) {
    const int info = i * 7 % int(infos.size());
    cards.push_back({info, i, 1 + i * 37 % 997 % infos[size_t(info)].highestLevel});
  }
  for (size_t i = 0; i < persons.size(); ++i)
    persons[i]->Changed.Add(this, [this, i](bool isOn) {
      if (!isOn) return;
      Flow::Instance()->cards.person = int(i);
      Rearrange();
    });
  sort->Clicked.Add(this, [this] {
    int& key = Flow::Instance()->cards.key;
    key = (key + 1) % 3;
    Rearrange();
  });
  order->Clicked.Add(this, [this] {
    bool& isRising = Flow::Instance()->cards.isRising;
    isRising = !isRising;
    Rearrange();
  });
  Spread();
  // A copy, taken first: Rearrange moves the list to its top, so the old position has to be put
  // back last.
  const auto before = Flow::Instance()->cards;
  Activate(std::move(cards));
  persons[size_t(before.person)]->SetOn(true);
  Rearrange();
  SetScrollPosition(before.position, true);
}

// Whatever the width, the cards reach from one margin to the other.
int CardAlbum::MaxSubCellCount() const {
  constexpr float least = 16;
  // One gap fewer than cells is needed, hence least is added to the width as well. With a width of
  // 1000 and cells of 180, 1016 / 196 gives 5, and Spread makes the four gaps 100 / 4 = 25 wide.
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
  Flow::Instance()->cards.position = GetScrollPosition();
}

void CardAlbum::SetTheContents(AlbumCell& cell, int, const OwnedCard& card) { cell.Show(InfoOf(card), card.level); }
std::vector<OwnedCard> CardAlbum::SortData(std::vector<OwnedCard> cards) {
  const auto& how = Flow::Instance()->cards;
  std::erase_if(cards, [&](const OwnedCard& card) { return how.person && InfoOf(card).person != how.person; });
  const auto rank = [&](const OwnedCard& card) {
    const int rarity = InfoOf(card).rarity;
    // The rows belong to the values 0 to 2 of key: number, rarity, level. Falling order negates
    // both ranks but not the last number, so equal cards stay in rising order of number either
    // way.
    const std::pair<int, int> by[] = {{card.number, 0}, {rarity, card.level}, {card.level, rarity}};
    const auto [first, second] = by[how.key];
    return how.isRising ? std::tuple(first, second, card.number) : std::tuple(-first, -second, card.number);
  };
  std::ranges::sort(cards, {}, rank);
  return cards;
}
void CardAlbum::Rearrange() {
  const auto& how = Flow::Instance()->cards;
  for (size_t i = 0; i < sortNames.size(); ++i) sortNames[i]->SetActive(int(i) == how.key);
  Turn(arrow, {0, 0, how.isRising ? 180.0f : 0.0f}, 0.16f, Ease::OutCubic);
  RefreshCellData();
  MoveScrollTop();
  count->text = Format("{0:N0}", DataSortList().size());
}
}  // namespace Gallery
