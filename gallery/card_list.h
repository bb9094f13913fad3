// A long list of cards. Each card has buttons.
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ui/counter.h"
#include "game/ui/lists/scroll_view.h"

namespace Gallery {
using namespace engine;

struct CardEntry {
  int person = 1, rarity = 1;
  MessageId title;
  FIELDS(CardEntry, person, rarity, title)
};
struct Card {
  CardEntry entry;
  int level = 1;
  bool isLiked = false;
};

class CardCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(CardCell, VX_ScrollViewCellBase, title_, name_, portrait_, level_, train_, like_)

 public:
  void Awake() override;
  void Show(std::shared_ptr<Card> card);

 private:
  void Train();
  void Like(bool isOn);
  Ref<Text> title_, name_;
  Ref<Image> portrait_;
  Ref<Ui::Counter> level_;
  Ref<Button> train_;
  Ref<Toggle> like_;
  std::shared_ptr<Card> card_;
};

class CardList : public VX::VX_ScrollViewBase<CardCell, std::shared_ptr<Card>> {
  FIELDS_OF(CardList, VX_ScrollViewBase, texts_, count_, liked_)

 public:
  void Awake() override;
  int MaxSubCellCount() const override;  // as many columns as fit
  void CountLikes();

 private:
  void SetTheContents(CardCell& cell, int, const std::shared_ptr<Card>& card) override { cell.Show(card); }
  std::string texts_;
  int count_ = 0;
  Ref<Text> liked_;  // shows the number of liked cards
};
}  // namespace Gallery
