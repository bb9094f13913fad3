#include "game/screens/cards/card_album.h"

#include <algorithm>

#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/cards/card_choice.h"

namespace Live {
REGISTER(AlbumCell)
REGISTER(CardAlbum)

namespace {
struct AlbumPosition {
  vec2 position{0};  // where the album opens again
};
}  // namespace

Ref<Sprite> AttributeSign(int attribute) {
  constexpr const char* names[] = {"sharp", "flat", "natural"};
  return BuiltIn<Sprite>(std::string("look/parts/attr-") + names[Clamp(attribute, 1, 3) - 1]);
}
Ref<Sprite> RarityBadge(int rarity) {
  return BuiltIn<Sprite>("things/sprites/" + ImageUtility::GetRarityBadgeSpriteName(RarityType(rarity)));
}

void AlbumCell::Show(const CardPair& card) {
  const MasterCard& master = *card.masterCard;
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_sql, {master.CardId});
  frame_->sprite = CardFrame(master.CardRarity);
  attribute_->sprite = AttributeSign(master.Attribute);
  plus_->SetActive(MasterCardUtility::AlreadyEvolve(master.CardRarity));
  level_->text = Format("<size=14><color=#4C6B75>Lv.</color></size>{0}", card.playerCard.Level);
  if (!inUnit_ || !lock_) return;
  const bool isInUnit = PlayerDataUtility::IsCardInUnit(card.playerCard.CardNo);
  inUnit_->SetActive(isInUnit);
  lock_->SetActive(!isInUnit && card.playerCard.ProtectFlag);
}

void CardAlbum::Start() {
  for (size_t i = 0; i < persons_.size(); ++i)
    persons_[i]->Changed.Add(this, [this, i](bool isOn) {
      if (!isOn) return;
      Session<CardChoice>().person = int(i);
      Rearrange();
    });
  order_->Clicked.Add(this, [this] {
    CardOrder order = CardOrder::Load();
    order.isRising = !order.isRising;
    order.Save();
    Rearrange();
  });
  Spread();
  const vec2 position = Session<AlbumPosition>().position;
  int& person = Session<CardChoice>().person;
  if (persons_.empty()) person = 0;
  ShowCards();
  if (!persons_.empty()) persons_[size_t(person)]->SetOn(true);
  Rearrange();
  SetScrollPosition(position, true);
}

void CardAlbum::ShowCards() {
  Activate(UnitUtility::CreateCardPairListByPlayerCardList(PlayerDataUtility::GetPlayerCardList()), GetScrollPosition(),
           true);
}

// The cards reach from one margin to the other at any width.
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
  Session<AlbumPosition>().position = GetScrollPosition();
}

std::vector<CardPair> CardAlbum::SortData(std::vector<CardPair> cards) {
  const CardChoice& choice = Session<CardChoice>();
  std::erase_if(cards, [&](const CardPair& card) { return !choice.Shows(card); });
  const CardOrder order = CardOrder::Load();
  return UnitUtility::SortCardPairList(cards, cardSortKeys[order.key].first, !order.isRising);
}
void CardAlbum::Rearrange() {
  const CardChoice& choice = Session<CardChoice>();
  const CardOrder order = CardOrder::Load();
  sortName_->text = TextOf(cardSortKeys[order.key].second);
  Turn(arrow_, {0, 0, order.isRising ? 180.0f : 0.0f}, 0.16f, Ease::OutCubic);
  filters_->Object()->Parent()->SetActive(choice.Filters());
  filters_->text = std::to_string(choice.Filters());
  RefreshCellData();
  MoveScrollTop();
}
void CardAlbum::OnSortData() {
  const PlayerData& player = PlayerDataUtility::Player();
  count_->text = Format("{0}/{1}", player.CardList.size(), player.PlayerInfo.CardBoxSize);
  empty_->SetActive(DataSortList().empty());
}
}  // namespace Live
