/*
 * Animates the end of the Stroke from `begin` to where it was at first, and starts over whenever
 * OnEnable or OnActiveEnd comes.
 */
#include "game/ui/drawn.h"

#include "engine/stroke.h"

namespace Ui {
REGISTER(Drawn)

void Drawn::OnEnable() {
  const Ref<Stroke> line = Object()->Get<Stroke>();
  // Read once, while it is still untouched: later line->end may have stopped halfway. A negative
  // end_ means not read yet.
  if (end_ < 0) end_ = line->end;
  way_.Stop();
  line->end = begin;
  way_ = Animate(line, line->end, end_, seconds, Ease::InOutCubic).After(after);
}
Task Drawn::OnActiveEnd() {
  if (Object()->IsActiveInHierarchy()) OnEnable();
  co_return;
}
}  // namespace Ui
