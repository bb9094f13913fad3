#include "game/app/flow/transition_animation.h"

#include "engine/canvas.h"

namespace Live {
REGISTER(TransitionAnimation)

Task TransitionAnimation::Move(TweenParams params) {
  for (Tween& move : moves_) move.Stop();
  const Ref<GameObject> object = Object();
  const Ref<Group> group = object->Get<Group>();
  object->localPosition = vec3(params.startPos, 0);
  object->localScale = vec3(params.startScale, 1);
  group->alpha = params.startAlpha;
  moves_ = {Animate(object, object->localPosition, vec3(params.endPos, 0), params.duration, params.ease),
            Animate(object, object->localScale, vec3(params.endScale, 1), params.duration, params.ease),
            Animate(group, group->alpha, params.endAlpha, params.duration, params.ease)};
  for (Tween& move : moves_) move.After(params.delay);
  co_await moves_.front();
}
}  // namespace Live
