// Asks with how much energy, or with how many of an event's items, the player wants to play a song. More brings more.
#pragma once

#include "game/api/records/data/kinds.h"
#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/config/game_enums.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class EventMusicCostRatePopup : public LIVE_PopupBase {
  FIELDS_OF(EventMusicCostRatePopup, LIVE_PopupBase, header_, explain_, energy_, item_, held_, rest_, minus_, needed_,
            rates_, decide_, cancel_)

 public:
  // One of the choices. Its cost stands on it.
  struct CostRateToggle {
    CostRateType costRateType = CostRateType::Equal;
    Ref<Toggle> toggle;
    Ref<Image> sign;
    Ref<Text> cost;
    FIELDS(CostRateToggle, costRateType, toggle, sign, cost)
  };

  using LIVE_PopupBase::Open;
  // `useCost` is the price of playing the song once. A rate that is not offered now is replaced by Equal.
  void Open(int useCost, MusicCategory condition, CostRateType costType, std::function<void(CostRateType)> decide,
            std::function<void()> cancel = nullptr);
  void OnBackKey() override { Cancel(); }
  static std::vector<CostRateType> RatesOf(MusicCategory condition);  // that are offered now

 protected:
  void OnAwake() override;

 private:
  void Choose(CostRateType rate);
  void Cancel();

  Ref<Text> header_, explain_;
  Ref<Image> energy_;
  Ref<VX::VX_ImageCustom> item_;  // of the event
  Ref<Ui::Digits> held_, rest_;
  Ref<GameObject> minus_;  // before the rest, when there is too little
  Ref<Text> needed_;
  std::vector<CostRateToggle> rates_;
  Ref<Button> decide_, cancel_;

  int useCost_ = 0, has_ = 0;
  CostRateType rate_ = CostRateType::Equal;
  std::function<void(CostRateType)> onDecide_;
  std::function<void()> onCancel_;
  Tween counting_;
};
}  // namespace Live
