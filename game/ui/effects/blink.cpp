/*
 * Moves an opacity up and down between two limits and hands it to groups and widgets. Update
 * changes the value, and the listeners copy it in LateUpdate. The footer mark is its own source
 * and copies the value straight after the base has changed it.
 */
#include "game/ui/effects/blink.h"

namespace Live {
REGISTER(AlphaBlinkAnimation)
REGISTER(AlphaBlinkAnimationListener)
REGISTER(CommonFooterNewAnimation)

void AlphaBlinkAnimation::Update() {
  currentAlpha_ += fadeSpeed * Now.delta * sign_;
  if (currentAlpha_ > minAlpha && currentAlpha_ < maxAlpha) return;
  // The value turns at a limit and is set back onto it: with a maximum of 1, 1.02 becomes 1 and
  // falls from there. It starts at 1, so by default the first step turns it.
  sign_ = currentAlpha_ <= minAlpha ? 1 : -1;
  currentAlpha_ = Clamp(currentAlpha_, minAlpha, maxAlpha);
}
void AlphaBlinkAnimationListener::LateUpdate() {
  if (!listenTarget) return;
  for (const Ref<Group>& group : targetCanvasGroups)
    if (group) group->alpha = listenTarget->CurrentAlpha();
  for (const Ref<Widget>& widget : targetColors)
    if (widget) widget->color.a = listenTarget->CurrentAlpha();
}
void CommonFooterNewAnimation::Update() {
  Base::Update();
  if (newIcon) newIcon->alpha = CurrentAlpha();
}
}  // namespace Live
