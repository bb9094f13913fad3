// Moves its object in when its scene is shown in Seamless mode, and out when the scene is left. The object needs a
// Group.
#pragma once

#include "engine/object.h"
#include "engine/tween.h"
#include "game/app/flow/transition.h"

namespace Live {
class TransitionAnimation : public Component, public ITransition {
  FIELDS_OF(TransitionAnimation, Component, nextTransitionParams, backTransitionParams)

 public:
  struct PosParams {
    vec2 startPos{0}, endPos{0};
    Ease curve = Ease::Linear;
    FIELDS(PosParams, startPos, endPos, curve)
  };
  struct ScaleParams {
    vec2 startScale{1}, endScale{1};
    Ease curve = Ease::Linear;
    FIELDS(ScaleParams, startScale, endScale, curve)
  };
  struct AlphaParams {
    float startAlpha = 1, endAlpha = 1;
    Ease curve = Ease::Linear;
    FIELDS(AlphaParams, startAlpha, endAlpha, curve)
  };
  struct TweenParams {
    float delay = 0, duration = 0.5f;  // seconds
    PosParams pos;
    ScaleParams scale;
    AlphaParams alpha;
    FIELDS(TweenParams, delay, duration, pos, scale, alpha)
  };
  struct TransitionAnimationParams {
    TweenParams showParam, hideParam;
    FIELDS(TransitionAnimationParams, showParam, hideParam)
  };
  TransitionAnimationParams nextTransitionParams, backTransitionParams;

  Task Show(TransitionData data) override { return Move(ParamsOf(data).showParam); }
  Task Hide(TransitionData data) override { return Move(ParamsOf(data).hideParam); }

 private:
  const TransitionAnimationParams& ParamsOf(TransitionData data) const {
    return data.direction == TransitionDirection::Next ? nextTransitionParams : backTransitionParams;
  }
  Task Move(TweenParams params);
  std::vector<Tween> moves_;
};
}  // namespace Live
