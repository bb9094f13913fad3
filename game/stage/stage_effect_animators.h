// Further effects of a live, like lasers, each a template with animators. The song's events load them and play their
// states. `timeLineId` is the number by which the events of one effect find it.
#pragma once

#include "engine/animator.h"
#include "game/stage/stage_events.h"

namespace Live {
using namespace engine;

class StageEffectAnimatorController {
 public:
  enum class AnimatorExecuteType {
    None,
    Play,
    PlayInFixedTime,
    CrossFade,
    CrossFadeInFixedTime,
    SetAnimatorControllerParameter,
    SetAnimatorSpeed,
    SetActive
  };
  explicit StageEffectAnimatorController(Ref<GameObject> root);
  void Execute(const AnimatorEvent& event, double age);  // age: seconds since the event, when the song jumps behind it
  void OnDestroy();

 private:
  Ref<GameObject> root_;
  std::vector<Ref<Animator>> animators_;
};

class StageEffectAnimatorControllerManager : public Thing {
 public:
  // Loads what these events need. An effect that is missing is logged, and its events do nothing.
  Task Load(std::vector<StageEvent> events, Ref<GameObject> stage);
  void ExecuteEvent(const AnimatorEvent& event, double age);
  void OnDestroy();

 private:
  std::vector<std::pair<int, StageEffectAnimatorController>> controllers_;  // by timeLineId
};
}  // namespace Live
