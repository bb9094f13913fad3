// All cards of the player, in the order and with the filters that the player has chosen.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/data/assets/image_utility.h"
#include "game/screens/cards/card_choice.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {

class AlbumCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(AlbumCell, VX_ScrollViewCellBase, picture_, frame_, attribute_, plus_, level_, inUnit_, lock_)

 public:
  void Show(const CardPair& card);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> frame_, attribute_;
  Ref<GameObject> plus_;
  Ref<Text> level_;
  Ref<GameObject> inUnit_, lock_;  // may be missing
};

class CardAlbum : public VX::VX_ScrollViewBase<AlbumCell, CardPair> {
  FIELDS_OF(CardAlbum, VX_ScrollViewBase, persons_, sortName_, order_, arrow_, filters_, count_, empty_)

 public:
  void Start() override;
  int MaxSubCellCount() const override;  // as many columns as fit
  void LateUpdate() override;
  void ShowCards();  // those that the player has now
  void Rearrange();  // applies the player's CardChoice again

 private:
  void SetTheContents(AlbumCell& cell, int, const CardPair& card) override { cell.Show(card); }
  std::vector<CardPair> SortData(std::vector<CardPair> cards) override;
  void OnSortData() override;
  void Spread();  // distributes the columns over the whole width

  std::vector<Ref<Toggle>> persons_;  // a tab for all idols, then one for each; may be missing
  ChoiceRow<AlbumIdol> idols_;
  Ref<Text> sortName_;
  Ref<Button> order_;
  Ref<GameObject> arrow_;
  Ref<Text> filters_, count_;
  Ref<GameObject> empty_;  // visible when no card fits
};
}  // namespace Live
