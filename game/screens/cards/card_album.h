// Ten thousand cards, to be sorted and to be chosen from.
#pragma once

#include "game/data/player/owned_card.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
Ref<Sprite> AttributeSign(int attribute);

class AlbumCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(AlbumCell, VX_ScrollViewCellBase, picture_, frame_, attribute_, plus_, level_)

 public:
  void Show(const OwnedCard& card);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> frame_, attribute_;
  Ref<GameObject> plus_;
  Ref<Text> level_;
};

class CardAlbum : public VX::VX_ScrollViewBase<AlbumCell, std::shared_ptr<OwnedCard>> {
  FIELDS_OF(CardAlbum, VX_ScrollViewBase, number_, persons_, sortName_, order_, arrow_, filters_, count_)

 public:
  void Start() override;
  int MaxSubCellCount() const override;  // as many as fit
  void LateUpdate() override;
  void Rearrange();  // after another choice

 private:
  void SetTheContents(AlbumCell& cell, int, const std::shared_ptr<OwnedCard>& card) override { cell.Show(*card); }
  std::vector<std::shared_ptr<OwnedCard>> SortData(std::vector<std::shared_ptr<OwnedCard>> cards) override;
  void OnSortData() override;
  void Spread();

  int number_ = 0;                    // of cards
  std::vector<Ref<Toggle>> persons_;  // the first one is for all
  Ref<Text> sortName_;
  Ref<Button> order_;
  Ref<GameObject> arrow_;
  Ref<Text> filters_, count_;
};
}  // namespace Live
