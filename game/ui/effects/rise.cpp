/*
 * Plays an object's entrance and exit with two tweens, one for the opacity and one for the
 * position. Enter starts from the place that Away gives; Leave goes there from wherever the object
 * is, so it can interrupt an entrance. When calm, Away is the resting place itself and just the
 * fade remains.
 */
#include "game/ui/effects/rise.h"

#include "engine/canvas.h"
#include "game/ui/effects/calm.h"
#include "game/ui/sheets.h"

namespace Ui {
REGISTER(Rise)

vec3 Rise::Away() const { return isCalm ? place_ : place_ - vec3(way, 0); }
// The resting place is read before Enter moves the object. Both ways are measured from it, so
// interrupted movements do not add up.
void Rise::Awake() { place_ = Object()->localPosition; }
void Rise::OnEnable() { Enter(); }
Task Rise::OnActiveEnd() {
  if (Object()->IsActiveInHierarchy()) Enter();
  co_return;
}
void Rise::Enter() {
  constexpr float seconds = 0.24f;
  const Ref<Group> group = Object()->Get<Group>();
  fade_.Stop();
  move_.Stop();
  group->alpha = 0;
  // Touches are given back only after a Leave. A group that was switched off by someone else stays
  // off.
  if (std::exchange(hasLeft_, false)) group->isTouchable = wasTouchable_;
  Object()->localPosition = Away();
  fade_ = Animate(group, group->alpha, 1, seconds, Ease::OutCubic).After(after);
  move_ = Animate(Object(), Object()->localPosition, place_, seconds, Ease::OutQuart).After(after);
  if (const Ref<Sheets> sheets = Object()->Get<Sheets>()) sheets->ComeOut();
}
void Rise::Leave() {
  constexpr float seconds = 0.16f;
  const Ref<Group> group = Object()->Get<Group>();
  fade_.Stop();
  move_.Stop();
  // A second Leave must not remember the false that the first one has set, or Enter would never
  // give the touches back.
  if (!std::exchange(hasLeft_, true)) wasTouchable_ = std::exchange(group->isTouchable, false);
  fade_ = Animate(group, group->alpha, 0, seconds, Ease::InCubic);
  move_ = Animate(Object(), Object()->localPosition, Away(), seconds, Ease::InCubic);
}
}  // namespace Ui
