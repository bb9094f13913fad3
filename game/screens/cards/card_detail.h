// A card with all that it can do.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/data/player/units/unit_utility.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
struct OpenCard {
  int number = 0;  // the card whose page has led to another screen; it opens again on the way back
};

class CardDetail : public Dialog {
  FIELDS_OF(CardDetail, Dialog, picture_, rarity_, attribute_, name_, title_, line_, level_, mostLevel_, way_, missing_,
            breaks_, bars_, values_, total_, life_, skill_, skillName_, skillLevel_, skillText_, leader_, leaderName_,
            leaderText_, evolve_, breakLimit_, practice_, voice_, lock_, locked_, large_)

 public:
  void Show(const CardPair& card);

 protected:
  void OnCloseBefore() override;
  Task OnOpenPopupComplete() override;

 private:
  void ShowKind();    // shows the values from the master data
  void ShowGrowth();  // shows the values of the player's copy
  void ShowWays();
  void SetUpSide();  // the buttons beside the picture
  void ShowLock();

  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> rarity_, attribute_;
  Ref<Text> name_, title_, line_;
  Ref<Ui::Digits> level_;
  Ref<Text> mostLevel_;
  Ref<GameObject> way_;  // the bar that shows the level
  Ref<Text> missing_;    // the experience that is missing for the next level
  std::vector<Ref<GameObject>> breaks_;
  std::vector<Ref<GameObject>> bars_;  // a full bar is the card's highest possible value
  std::vector<Ref<Text>> values_;
  Ref<Text> total_, life_;
  Ref<Image> skill_;
  Ref<Text> skillName_, skillLevel_, skillText_;
  Ref<Image> leader_;
  Ref<Text> leaderName_, leaderText_;
  Ref<Button> evolve_, breakLimit_, practice_;
  Ref<Button> voice_, lock_;
  Ref<GameObject> locked_;  // covers the lock of a card that cannot be given away
  Ref<Button> large_;

  CardPair card_;
  std::vector<Tween> growth_;
};
}  // namespace Live
