#include "game/live/screens/dialogs/dialog_base.h"

namespace Live::InGame {
REGISTER(DialogBase)

void DialogBase::Start() { window_->Object()->Get<Ui::Sheets>()->ComeOut(); }

void DialogBase::FadeIn() {
  const float alpha = std::exchange(curtain_->color.a, 0);
  Animate(curtain_, curtain_->color.a, alpha, 0.24f, Ease::Linear);
}

Task DialogBase::Close() {
  window_->Object()->Get<Ui::Sheets>()->GoBack();
  for (const Ref<Ui::Rise>& part : Object()->GetAllBelow<Ui::Rise>()) part->Leave();
  co_await Animate(curtain_, curtain_->color.a, 0, 0.16f, Ease::Linear);
  Object()->Destroy();
}
}  // namespace Live::InGame
