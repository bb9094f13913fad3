#include "game/ui/widgets/object_tools.h"

namespace Live {
REGISTER(TransformOrder)
REGISTER(ActiveCanvasGroup)
REGISTER(EasyAnimatorControl)
REGISTER(EasyAnimationCompleteStateBehaviour)

void TransformOrder::OrderExe() {
  if (siblingType == SiblingType::Last) Object()->MoveToLast();
  else Object()->SetSiblingIndex(siblingType == SiblingType::First ? 0 : OrderNumber);
}
void TransformOrder::Awake() {
  if (awakeExe) OrderExe();
}
void TransformOrder::Start() {
  if (StartExe) OrderExe();
}
void TransformOrder::Update() {
  if (updateExe) OrderExe();
}

void ActiveCanvasGroup::SetActiveCanvasGroup(Group& group, bool isActive) {
  group.alpha = isActive;
  group.isTouchable = isActive;
}

void EasyAnimatorControl::ChangeState(int stateNumber, std::function<void()> onComplete) {
  onComplete_ = std::move(onComplete);
  const Ref<Animator> animator = Object()->Get<Animator>();
  animator->Set(stateNumberName, float(stateNumber));
  animator->Trigger(trigerName);
}
void EasyAnimatorControl::ForceStop() { Object()->Get<Animator>()->Play("Empty"); }
void EasyAnimatorControl::TryCompleteAction() {
  if (const auto action = std::exchange(onComplete_, nullptr)) action();
}
void EasyAnimationCompleteStateBehaviour::Awake() {
  Object()->Get<Animator>()->Entered.Add(this, [this](Id entered) {
    if (entered == state) Object()->Get<EasyAnimatorControl>()->TryCompleteAction();
  });
}
}  // namespace Live
