// Asks whether the player wants to pay for a draw.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/data/schedules.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/screens/gacha/gacha_prepare.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class GachaConfirmCostPopup : public LIVE_PopupBase {
  FIELDS_OF(GachaConfirmCostPopup, LIVE_PopupBase, title_, letters_, held_, heldCoin_, have_, rest_, after_, costCoin_,
            cost_, chances_, note_, ok_, cancel_)

 public:
  struct Question {
    Api::GachaSchedule gacha;
    GachaLotType lotType;
    int lotCount, haveCost, needCost;
    bool IsEnough() const { return haveCost >= needCost; }
  };
  using LIVE_PopupBase::Open;
  void Open(const Question& question, std::function<void(bool isOk)> answer);
  void OnBackKey() override { cancel_->Clicked(); }

 private:
  void ShowLetters(const Question& question);

  Ref<Text> title_;
  std::vector<Ref<GameObject>> letters_;  // ten on a staff; each has an object for a letter that cannot be paid
  Ref<Text> held_;                        // names the coins of `have_`
  Ref<VX::VX_ImageCustom> heldCoin_;
  Ref<Ui::Digits> have_;
  Ref<Text> rest_;  // names the next number: the remaining coins, or the missing ones
  Ref<Ui::Digits> after_;
  Ref<VX::VX_ImageCustom> costCoin_;
  Ref<Ui::Digits> cost_;
  Ref<Text> chances_, note_;
  Ref<Button> ok_, cancel_;
};
}  // namespace Live
