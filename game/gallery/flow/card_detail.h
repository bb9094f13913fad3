// A card with all that it can do.
#pragma once

#include "game/gallery/dialog.h"
#include "game/gallery/flow/card_album.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/radar_chart.h"

namespace Gallery {
class CardDetail : public Dialog {
  FIELDS_OF(CardDetail, Dialog, picture, attribute, rarities, title, name, line, level, total, chart, values)

 public:
  // Has to come before the dialog opens, as the opening reads what is worked out here.
  void Show(const CardInfo& card, int itsLevel);

 protected:
  Task OnOpenPopupStart() override;
  Task OnOpenPopupComplete() override;

 private:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Image> attribute;
  std::vector<Ref<GameObject>> rarities;  // a sign for each
  Ref<Text> title, name, line, level;
  Ref<Ui::Digits> total;
  Ref<VX::VX_RadarChart> chart;
  // Matched by index with the values of the card, which must have at least as many.
  std::vector<Ref<Text>> values;
  // Rebuilt by each Show; 1 stands for the card's largest value at its highest level.
  std::vector<float> shares_;
};
}  // namespace Gallery
