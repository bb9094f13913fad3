// The dialog that narrows the list of presents.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/screens/presents/present_screen.h"

namespace Live {
class PresentFilterPopup : public Dialog {
  FIELDS_OF(PresentFilterPopup, Dialog, expiries_, rarities_, attributes_, oldest_, newest_)

 public:
  using Dialog::Open;
  void Open(Ref<PresentScreen> screen);
  void OnBackKey() override { Close(); }

 private:
  void ShowChoice(const PresentFilter& filter);
  PresentFilter Choice() const;

  std::vector<Ref<Toggle>> expiries_;               // as in PresentFilter::Expiry
  std::vector<Ref<Toggle>> rarities_, attributes_;  // the first one is for the value 1; all are on if none is chosen
  Ref<Toggle> oldest_, newest_;
  Ref<PresentScreen> screen_;
};
}  // namespace Live
