#include "game/app/flow/loading/loading_screens.h"

#include "engine/canvas.h"

namespace Live {
REGISTER(LoadingScreenBase)
REGISTER(SpinnerScreen)
REGISTER(ProgressScreen)

void SpinnerScreen::Update() {
  constexpr float turn = 360 / 1.2f;  // degrees a second
  icon_->SetLocalAngles(icon_->LocalAngles() - vec3(0, 0, turn * Now.delta));
}

void ProgressScreen::SetProgressValue(LoadingProgress progress) {
  bar_->fill = progress.Share();
  percent_->text = Format("{0}%", progress.Percent());
}
void ProgressScreen::SetActiveScreen(bool isActive) {
  leaving_.Stop();
  const Ref<Group> group = Object()->Get<Group>();
  if (isActive) {
    Object()->SetActive(true);
    group->alpha = 1;
    return;
  }
  SetProgressValue({1, 1});
  leaving_ = Animate(group, group->alpha, 0, 0.5f).After(1);
  leaving_.Then([this] { Object()->SetActive(false); });
}
}  // namespace Live
