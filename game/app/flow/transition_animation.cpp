#include "game/app/flow/transition_animation.h"

#include "engine/canvas.h"

namespace Live {
REGISTER(TransitionAnimation)

Task TransitionAnimation::Move(TweenParams params) {
  for (Tween& move : moves_) move.Stop();
  const Ref<GameObject> object = Object();
  const Ref<Group> group = object->Get<Group>();
  const auto& [delay, duration, pos, scale, alpha] = params;
  object->localPosition = vec3(pos.startPos, 0);
  object->localScale = vec3(scale.startScale, 1);
  group->alpha = alpha.startAlpha;
  moves_ = {Animate(object, object->localPosition, vec3(pos.endPos, 0), duration, pos.curve),
            Animate(object, object->localScale, vec3(scale.endScale, 1), duration, scale.curve),
            Animate(group, group->alpha, alpha.endAlpha, duration, alpha.curve)};
  for (Tween& move : moves_) move.After(delay);
  co_await moves_.front();
}
}  // namespace Live
