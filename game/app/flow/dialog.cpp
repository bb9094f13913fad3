#include "game/app/flow/dialog.h"

namespace Live {
REGISTER(Dialog)

void Dialog::OnAwake() {
  Answered.Add(this, [this](bool) {
    if (!staysOpen) Close();
  });
  if (yes_) yes_->Clicked.Add(this, [this] { Answered(true); });
  if (no_) no_->Clicked.Add(this, [this] { Answered(false); });
}
Task Dialog::OnOpenPopupComplete() {
  if (input_) input_->Edit();
  return VX_SimplePopup::OnOpenPopupComplete();
}
void Dialog::Update() {
  if (count_) count_->text = Format("{0}/{1}", input_->view->Count(), input_->limit);
}
}  // namespace Live
