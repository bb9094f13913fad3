#include "game/stage/stage_effect_animators.h"

#include <algorithm>

#include "game/characters/resource_loader.h"

namespace Live {
StageEffectAnimatorController::StageEffectAnimatorController(Ref<GameObject> root)
    : root_(root), animators_(root->GetAllBelow<Animator>(Search::All)) {}

void StageEffectAnimatorController::OnDestroy() {
  if (root_) root_->Destroy();
  animators_.clear();
}

void StageEffectAnimatorController::Execute(const AnimatorEvent& event, double age) {
  using enum AnimatorExecuteType;
  const auto type = AnimatorExecuteType(event.stageEffectExecuteType);
  if (!root_) return;
  if (type == SetActive) return root_->SetActive(event.stageEffectSetActiveValue);
  const Id name(std::string_view(event.stageEffectExecuteParamName));
  for (const Ref<Animator>& animator : animators_) {
    if (!animator) continue;
    // The first three give their start as a share of the state's length, the last one in seconds.
    const auto start = [&] {
      const Ref<Clip> clip =
          animator->controller ? animator->controller->FindClip(event.stageEffectExecuteParamName) : nullptr;
      const float length = clip && type != CrossFadeInFixedTime ? clip->length : 1;
      return event.stageEffectStartTime * length + float(age) * animator->speed;
    };
    switch (type) {
      case Play:
      case PlayInFixedTime: animator->PlayFrom(name, start()); break;
      case CrossFade:
      case CrossFadeInFixedTime: animator->Fade(name, event.stageEffectDuration, start()); break;
      case SetAnimatorControllerParameter: {
        enum { Int, Float, Bool, Trigger };
        switch (event.stageEffectAnimatorParameterType) {
          case Int: animator->Set(name, float(event.stageEffectParameterIntValue)); break;
          case Float: animator->Set(name, event.stageEffectParameterFloatValue); break;
          case Bool: animator->Set(name, event.stageEffectParameterBoolValue); break;
          case Trigger: animator->Trigger(name); break;
          default: break;
        }
        break;
      }
      case SetAnimatorSpeed: animator->speed = event.stageEffectAnimatorSpeed; break;
      default: break;
    }
  }
}

Task StageEffectAnimatorControllerManager::Load(std::vector<StageEvent> events, Ref<GameObject> stage) {
  ResourceLoader loader;
  for (const StageEvent& event : events) {
    if (event.EventType != EventType::StageEffectAnimatorController) continue;
    const auto effect = event.As<AnimatorEvent>();
    const int id = effect.stageEffectTimeLineId;
    if (std::ranges::count(controllers_, id, [](const auto& one) { return one.first; })) continue;
    const std::string& name = effect.stageEffectResourceName;
    Answer<Ref<GameObject>> loaded;
    loader.LoadAssetBundle<GameObject>(stage, "resource3d/models/default/stage/effect/lazer/" + name, name, loaded);
    const Ref<GameObject> original = co_await loaded;
    if (!original) continue;
    const Ref<GameObject> copy = Copy(original, stage);
    copy->localPosition = effect.stageEffectStartLocalPosition;
    copy->SetLocalAngles(effect.stageEffectStartLocalRotation);
    copy->localScale = effect.stageEffectStartLocalScale;
    const bool isActive = copy->IsActive();  // its meshes are made now, not in the song
    copy->SetActive(true);
    copy->SetActive(isActive);
    controllers_.emplace_back(id, copy);
  }
}

void StageEffectAnimatorControllerManager::ExecuteEvent(const AnimatorEvent& event, double age) {
  for (auto& [id, controller] : controllers_)
    if (id == event.stageEffectTimeLineId) controller.Execute(event, age);
}
void StageEffectAnimatorControllerManager::OnDestroy() {
  for (auto& [id, controller] : controllers_) controller.OnDestroy();
  controllers_.clear();
}
}  // namespace Live
