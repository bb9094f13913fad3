/*
 * Draws one rectangle with different colors at its upper and lower corners, which blend in
 * between, and can fade both to new ones.
 */
#include "game/ui/effects/tint.h"

namespace Ui {
REGISTER(Tint)

void Tint::Build(Shape& shape) {
  shape.AddRect(Object()->Area(), {}, color);
  for (Shape::Corner& corner : shape.corners)
    if (corner.position.y < Object()->Area().Center().y) corner.color = Shape::Pack(bottom);
}
void Tint::ChangeTo(const Color& itsTop, const Color& itsBottom) {
  constexpr float seconds = 0.28f;
  // The old changes would go on writing to the same colors. The new ones start from what is
  // visible now.
  topChange_.Stop();
  bottomChange_.Stop();
  topChange_ = Animate(this, color, itsTop, seconds, Ease::OutCubic);
  bottomChange_ = Animate(this, bottom, itsBottom, seconds, Ease::OutCubic);
}
}  // namespace Ui
