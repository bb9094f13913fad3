// Small components that documents put beside others: for the order of siblings, for groups, and for animators.
#pragma once

#include "engine/animator.h"
#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
// Keeps its object at a place among its siblings. The last one is drawn in front.
class TransformOrder : public Component {
  FIELDS_OF(TransformOrder, Component, siblingType, awakeExe, StartExe, updateExe, OrderNumber)

 public:
  enum class SiblingType { First, Last, Number };
  SiblingType siblingType = SiblingType::First;
  bool awakeExe = true, StartExe = true, updateExe = true;  // when it does so
  int OrderNumber = 0;                                      // for SiblingType::Number
  void OrderExe();

  void Awake() override;
  void Start() override;
  void Update() override;
};
NAMES(TransformOrder::SiblingType, First, Last, Number)

// A group that is either there or not. At the beginning, one that is not quite opaque goes.
class ActiveCanvasGroup : public Component {
  FIELDS_OF(ActiveCanvasGroup, Component)

 public:
  bool IsActiveCanvasGroup() const { return Object()->Get<Group>()->alpha >= 1; }
  void SetActiveCanvasGroup(bool isActive) { SetActiveCanvasGroup(*Object()->Get<Group>(), isActive); }
  static void SetActiveCanvasGroup(Group& group, bool isActive);
  void Start() override { SetActiveCanvasGroup(IsActiveCanvasGroup()); }
};

// Switches the animator on its object between numbered states, and tells when a state has come to its end.
class EasyAnimatorControl : public Component {
  FIELDS_OF(EasyAnimatorControl, Component, trigerName, stateNumberName)

 public:
  Id trigerName = "changeState", stateNumberName = "state";  // parameters of its controller
  void ChangeState(int stateNumber, std::function<void()> onComplete = nullptr);
  void ForceStop();  // shows the state "Empty"
  void TryCompleteAction();

 private:
  std::function<void()> onComplete_;
};
// Names the state that follows when an animation is complete.
class EasyAnimationCompleteStateBehaviour : public Component {
  FIELDS_OF(EasyAnimationCompleteStateBehaviour, Component, state)

 public:
  Id state;
  void Awake() override;
};
}  // namespace Live
