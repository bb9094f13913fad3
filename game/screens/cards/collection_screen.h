// Every card that there is, on a page for each idol. Those that the player has never had are blank.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/data/master/queries/cards.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// A picture alone, over the whole screen.
class CardPicture : public Dialog {
  FIELDS_OF(CardPicture, Dialog, picture_, attribute_, name_, title_, swap_, save_, signs_)

 public:
  void Show(const MasterCard& card);

 protected:
  void OnAwake() override;

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> attribute_;
  Ref<Text> name_, title_;
  Ref<Button> swap_;                   // shows the card before or after its evolution
  const MasterCard* other_ = nullptr;  // null if the player has never had it
  Ref<Button> save_;
  std::vector<Ref<GameObject>> signs_;  // all that lies on the picture, and is not on the photograph
};

class CollectionCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(CollectionCell, VX_ScrollViewCellBase, known_, unknown_, picture_, frame_, plus_)

 public:
  void Show(const MasterCard* card);  // null: a place without a card

 private:
  Ref<GameObject> known_, unknown_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> frame_;
  Ref<GameObject> plus_;
};

// A column for each rarity, with the evolved card below the other one.
class CollectionList : public VX::VX_ScrollViewBase<CollectionCell, const MasterCard*> {
  FIELDS_OF(CollectionList, VX_ScrollViewBase)

 public:
  void ShowPerson(int person);

 private:
  void SetTheContents(CollectionCell& cell, int, const MasterCard* const& card) override { cell.Show(card); }
};

class CollectionScreen : public Component {
  FIELDS_OF(CollectionScreen, Component, cards_, persons_, counts_, total_)

 public:
  void Start() override;

 private:
  Ref<CollectionList> cards_;
  std::vector<Ref<Toggle>> persons_;  // the idols' tabs
  std::vector<Ref<Text>> counts_;     // how many of each idol's cards the player knows
  Ref<Text> total_;
  bool isAsked_ = false;  // a picture opens
};
}  // namespace Live
