#include "gallery/card_list.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/format.h"

namespace Gallery {
REGISTER(CardCell)
REGISTER(CardList)

void CardCell::Awake() {
  train_->Clicked.Add(this, &CardCell::Train);
  like_->Changed.Add(this, &CardCell::Like);
}
void CardCell::Show(std::shared_ptr<Card> card) {
  card_ = std::move(card);
  const CardEntry& entry = card_->entry;
  title_->Say(entry.title);
  name_->Say(MessageId(std::string_view(Format("WRD8100000{0}", entry.person))));
  portrait_->sprite =
      BuiltIn<Sprite>(Format("pictures/portraits/round_{0}_{1}", entry.person, entry.rarity / 2 % 2 + 1));
  level_->SetValue(card_->level, 0);
  like_->SetOn(card_->isLiked);
}
void CardCell::Train() {
  card_->level += 5;
  level_->SetValue(card_->level);
}
void CardCell::Like(bool isOn) {
  card_->isLiked = isOn;
  Object()->GetAbove<CardList>()->CountLikes();
}

void CardList::Awake() {
  std::vector<CardEntry> entries;
  if (!FromJson(BuiltIn<TextFile>(texts_)->text, entries, texts_) || entries.empty()) return;
  std::vector<std::shared_ptr<Card>> cards;
  for (int i = 0; i < count_; ++i)
    cards.push_back(std::make_shared<Card>(Card{entries[size_t(i) % entries.size()], 1 + i * 7 % 60}));
  Activate(std::move(cards));
}
int CardList::MaxSubCellCount() const {
  return std::max(1, int((Object()->Area().size.x + paddingCellPosition.x) / CellContainPaddingSize().x));
}
void CardList::CountLikes() {
  liked_->text = Format("{0}", std::ranges::count_if(DataSortList(), [](auto& card) { return card->isLiked; }));
}
}  // namespace Gallery
