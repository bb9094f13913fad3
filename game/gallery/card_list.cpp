/*
 * Fills a list with copies of a template cell, using cards read from a JSON text, and connects
 * each cell's buttons to its level and to a shared count of likes.
 */
#include "game/gallery/card_list.h"

#include "engine/assets.h"
#include "engine/format.h"
#include "game/ui/caption.h"
#include "game/ui/counter.h"

namespace Gallery {
REGISTER(CardList)

void CardList::Start() {
  SetFrameRate(60);
  std::vector<CardEntry> cards;
  // An empty list must stop here, because the loop takes a remainder by its size.
  if (!FromJson(BuiltIn<TextFile>(texts_)->text, cards, texts_) || cards.empty()) return;
  for (int i = 0; i < count_; ++i) {
    const Ref<GameObject> cell = Copy(cell_, cell_->Parent());
    // Cards repeat when there are fewer than cells. Levels run from 1 to 60: cell 9 gets 1 + 63 %
    // 60 = 4.
    Fill(cell, cards[size_t(i) % cards.size()], 1 + i * 7 % 60);
    cell->SetActive(true);
  }
}
void CardList::Fill(const Ref<GameObject>& cell, const CardEntry& card, int level) {
  const bool isJapanese = Ui::Words::Language() == "ja";
  cell->Child("Title")->Get<Text>()->text = isJapanese ? card.ja : card.tw;
  cell->Child("Name")->Get<Text>()->text = Ui::Words::Of(Id(Format("WRD8100000{0}", card.person)));
  // Rarities 2 and 3 give picture 2, while 1 and 4 give picture 1.
  cell->Child("Portrait")->Get<Image>()->sprite =
      BuiltIn<Sprite>(Format("pictures/portraits/round_{0}_{1}", card.person, card.rarity / 2 % 2 + 1));
  const Ref<Ui::Counter> counter = cell->Child("Level")->Get<Ui::Counter>();
  counter->SetValue(level);
  cell->GetBelow("Train")->GetBelow<Button>(Search::All)->Clicked.Add(this, [counter] {
    counter->SetValue(counter->Value() + 5);
  });
  cell->Child("Like")->Get<Toggle>()->Changed.Add(this, [this](bool isOn) {
    likes_ += isOn ? 1 : -1;
    liked_->text = Format("{0}", likes_);
  });
}
}  // namespace Gallery
