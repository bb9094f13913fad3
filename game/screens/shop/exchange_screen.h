// The screen of the exchange shop.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/screens/shop/exchange_data_holder.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class ExchangeCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(ExchangeCell, VX_ScrollViewCellBase, cord_, knot_, face_, picture_, name_, stock_, price_, priceText_,
            coin_, soldOut_)

 public:
  void Show(int index, const ExchangeData& offer);

 private:
  Ref<Plate> cord_, knot_;  // on which it hangs from its line
  Ref<Plate> face_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_, stock_;
  Ref<Plate> price_;
  Ref<Text> priceText_;
  Ref<VX::VX_ImageCustom> coin_;
  Ref<GameObject> soldOut_;
};
class ExchangeList : public VX::VX_ScrollViewBase<ExchangeCell, ExchangeData> {
  FIELDS_OF(ExchangeList, VX_ScrollViewBase)

  void SetTheContents(ExchangeCell& cell, int index, const ExchangeData& offer) override { cell.Show(index, offer); }
};

// How much the player has of the currencies of the offers.
class HeldItem : public Component {
  FIELDS_OF(HeldItem, Component, picture, count)

 public:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Text> count;
};

class ExchangeScreen : public Component {
  FIELDS_OF(ExchangeScreen, Component, tabs_, offers_, held_, waiting_, empty_)

 public:
  void Start() override;
  void Exchange(const ExchangeData& offer);  // as often as planned in it

 private:
  void Show();
  void ShowHeld(const std::vector<ExchangeData>& offers);
  Task Load();
  Task Pay();
  void Ask();
  void TellReceived();

  std::vector<Ref<Toggle>> tabs_;  // for the modes from Card on
  Ref<ExchangeList> offers_;
  std::vector<Ref<HeldItem>> held_;
  Ref<GameObject> waiting_, empty_;

  Ref<ExchangeDataholder> holder_;
  ChoiceRow<ExchangeTab> modes_;
  bool isBusy_ = false;
};
}  // namespace Live
