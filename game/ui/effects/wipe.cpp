/*
 * Plays the two halves of a screen change, which are to be awaited in turn: Cover draws the lines
 * out to their full length, and Uncover moves their beginnings after the ends. The lines are
 * active just from the start of Cover to the end of Uncover. When calm, both go through Fade,
 * which shows whole lines and changes their opacity.
 */
#include "game/ui/effects/wipe.h"

#include "engine/tween.h"
#include "game/ui/effects/calm.h"

namespace Ui {
REGISTER(Wipe)

static constexpr float kSeconds = 0.1f, kApart = 0.015f;  // 0.16 for each half; a change waits for a few frames, too

Task Wipe::Fade(float from, float to) {
  Tween last;
  for (const Ref<Stroke>& line : lines_) {
    // An earlier Uncover may have left the beginning at 1, and such a line has no length.
    line->begin = 0;
    line->end = 1;
    line->color.a = from;
    line->Object()->SetActive(true);
    last = Animate(line, line->color.a, to, 0.16f);
  }
  // The fades start together and last equally long, so the last one stands for all.
  co_await last;
}
Task Wipe::Cover() {
  if (isCalm) co_return co_await Fade(0, 1);
  Tween last;
  for (size_t i = 0; i < lines_.size(); ++i) {
    lines_[i]->begin = lines_[i]->end = 0;
    lines_[i]->color.a = 1;
    lines_[i]->Object()->SetActive(true);
    last = Animate(lines_[i], lines_[i]->end, 1, kSeconds, Ease::InCubic).After(kApart * float(i));
  }
  // The last line starts last: with five lines it ends after 4 * 0.015 + 0.1 = 0.16 seconds.
  co_await last;
}
Task Wipe::Uncover() {
  if (isCalm) {
    co_await Fade(1, 0);
  } else {
    Tween last;
    for (size_t i = 0; i < lines_.size(); ++i)
      last = Animate(lines_[i], lines_[i]->begin, 1, kSeconds, Ease::OutCubic).After(kApart * float(i));
    co_await last;
  }
  for (const Ref<Stroke>& line : lines_) line->Object()->SetActive(false);
}
}  // namespace Ui
