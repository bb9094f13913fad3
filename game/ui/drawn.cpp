#include "game/ui/drawn.h"

#include "engine/tween.h"

namespace Ui {
REGISTER(Drawn)

void Drawn::OnEnable() {
  const Ref<Stroke> line = Object()->Get<Stroke>();
  if (end_ < 0) end_ = line->end;
  line->end = begin;
  Animate(line, line->end, end_, seconds, Ease::InOutCubic).After(after);
}
}  // namespace Ui
