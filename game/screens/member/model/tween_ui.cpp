#include "game/screens/member/model/tween_ui.h"

namespace Live {
REGISTER(TweenUI)

void TweenUI::Prepare() {
  if (group_) return;
  place_ = Object()->localPosition;
  group_ = Object()->Get<Group>();
  if (!group_) group_ = Object()->Add<Group>();
}

vec2 TweenUI::HiddenPlace() const {
  const vec2 size = Object()->size;
  constexpr vec2 ways[] = {{0, 1}, {-1, 0}, {1, 0}, {0, -1}};
  if (distance > 0) return place_ + ways[direction] * distance;
  switch (direction) {
    case Top: return {place_.x, size.y - place_.y};
    case Left: return {-place_.x - size.x, place_.y};
    case Right: return {size.x - place_.x, place_.y};
    default: return {place_.x, -place_.y - size.y};
  }
}

void TweenUI::Move(bool isShown, float seconds) {
  Prepare();
  isShown_ = isShown;
  group_->isTouchable = isShown;
  const Ease ease = isShown ? Ease::OutCubic : Ease::InCubic;
  move_.Stop();
  fade_.Stop();
  move_ = Animate(this, Object()->localPosition, vec3(isShown ? place_ : HiddenPlace(), 0), seconds, ease);
  fade_ = Animate(this, group_->alpha, isShown ? 1 : 0, seconds, ease);
}
}  // namespace Live
