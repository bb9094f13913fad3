#include "game/ui/effects/wipe.h"

#include "engine/tween.h"

namespace Ui {
REGISTER(Wipe)

static constexpr float seconds = 0.1f, apart = 0.015f;  // 0.16 for each half; a change waits for a few frames, too

Task Wipe::Cover() {
  Tween last;
  for (size_t i = 0; i < lines_.size(); ++i) {
    lines_[i]->begin = lines_[i]->end = 0;
    lines_[i]->Object()->SetActive(true);
    last = Animate(lines_[i], lines_[i]->end, 1, seconds, Ease::InCubic).After(apart * float(i));
  }
  co_await last;
}
Task Wipe::Uncover() {
  Tween last;
  for (size_t i = 0; i < lines_.size(); ++i)
    last = Animate(lines_[i], lines_[i]->begin, 1, seconds, Ease::OutCubic).After(apart * float(i));
  co_await last;
  for (const Ref<Stroke>& line : lines_) line->Object()->SetActive(false);
}
}  // namespace Ui
