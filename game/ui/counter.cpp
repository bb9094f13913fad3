/*
 * Runs a tween from the number on display to the new value and writes its steps into the Text. A
 * new value in the middle of a count goes on from the number that is shown then.
 */
#include "game/ui/counter.h"

#include "engine/format.h"
#include "engine/text.h"

namespace Ui {
REGISTER(Counter)

void Counter::Start() { SetValue(value_); }
void Counter::SetValue(int value, float seconds) {
  value_ = value;
  count_.Stop();
  count_ = Animate(
      this, shown_, float(value), seconds, [this](float now) { Show(now); }, Ease::OutCubic);
}
void Counter::Show(float number) {
  shown_ = number;
  // At the end the int itself is written, since a float cannot hold large ones exactly: 16777217
  // would become 16777216.
  Object()->Get<Text>()->text = Format(format, number == float(value_) ? value_ : Round(number));
}
}  // namespace Ui
