#include "game/screens/home/member.h"

#include <cmath>

#include "engine/assets.h"
#include "engine/format.h"

namespace Live {
REGISTER(Member)

void Member::Look(int face) {
  face_->sprite =
      BuiltIn<Sprite>(Format("pictures/figures/chr_{0:00000000}_1/chr_{0:00000000}_1_f_{1:00}", person, face));
}
// She bends, jumps and lands. Her feet are below the edge of the screen.
void Member::Hop() {
  constexpr float height = 16, bend = 0.02f, pi = 3.14159265f;
  hop_.Stop();
  hop_ = Animate(
      this, 0, 1, 0.36f,
      [this](float share) {
        const float leap = Clamp01((share - 0.2f) / 0.6f),
                    squash = share < 0.2f ? share / 0.2f : Clamp01((share - 0.8f) * 10);
        body_->localPosition.y = height * std::sin(leap * pi) / body_->Parent()->localScale.y;
        body_->localScale.y = 1 - bend * std::sin(squash * pi) + bend * std::sin(leap * pi) / 2;
      },
      Ease::Linear);
}
}  // namespace Live
