/*
 * Fills the dialog with one card at a given level, and lets its chart grow while it opens. Show
 * leaves the final shares in shares_, and the opening animation scales them from 0 to 1.
 */
#include "game/gallery/flow/card_detail.h"

#include <algorithm>

#include "engine/program.h"

namespace Gallery {
REGISTER(CardDetail)

void CardDetail::Show(const CardInfo& card, int itsLevel) {
  picture->LoadAsset(card.Picture("g"), "");
  attribute->sprite = AttributeSign(card.attribute);
  for (size_t i = 0; i < rarities.size(); ++i) rarities[i]->SetActive(int(i) == (card.rarity - 1) / 2);
  title->text = card.title.Now();
  name->text = card.name.Now();
  line->text = card.line.Now();
  level->text = Format("Lv.{0}<size=18><color=#4C6B75> / {1}</color></size>", itsLevel, card.highestLevel);
  // Half of each value is there from the start, the rest comes with the level: at 30 of 60, grown
  // is 0.75 and a value of 2000 shows as 1500.
  const float grown = 0.5f + 0.5f * float(itsLevel) / float(card.highestLevel);
  shares_.clear();
  int sum = 0;
  for (size_t i = 0; i < values.size(); ++i) {
    const int value = Round(float(card.values[i]) * grown);
    // Adds up the rounded values, so the total agrees with the numbers on view.
    sum += value;
    values[i]->text = Format("{0:N0}", value);
    shares_.push_back(float(value) / float(std::ranges::max(card.values)));  // the rim is what she can become
  }
  total->value = sum;
}

// The chart opens from its middle.
Task CardDetail::OnOpenPopupStart() {
  const auto grow = [this](float share) {
    for (size_t i = 0; i < shares_.size(); ++i) chart->SetVerticesPercentage(int(i), shares_[i] * share);
  };
  grow(0);
  Animate(this, 0, 1, 0.6f, grow, Ease::OutQuint).After(0.12f);
  co_await Dialog::OnOpenPopupStart();
}
Task CardDetail::OnOpenPopupComplete() {
  Program::MarkTouches("card");
  return Dialog::OnOpenPopupComplete();
}
}  // namespace Gallery
