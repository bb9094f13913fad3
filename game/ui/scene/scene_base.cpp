#include "game/ui/scene/scene_base.h"

#include "game/framework/utility/transform_extension.h"
#include "game/ui/core_logic.h"

namespace VX {
REGISTER(VX_UI_Scene)

Task Contained(Task task) {
  try {
    co_await std::move(task);
  } catch (...) {
    LogException("a scene");
  }
}

// All participants run side by side, each one step per frame.
template <class Phase> Task VX_UI_Scene::Lead(Task own, Task (Phase::*phase)(), Id event, Id finished) {
  co_await std::move(own);
  std::vector<Task> tasks;
  const Ref<Scene> scene = Object()->GetScene();
  for (const Ref<Phase>& part : TransformExtension::GetComponents<Phase>(scene))
    if (part != this) tasks.push_back(Contained(((*part).*phase)()));
  for (const Ref<Machine>& machine : CoreLogic::BroadcastEventLessThanScene(event, scene))
    tasks.push_back(CoreLogic::FinishCheckFSM({machine}, finished));
  co_await AllOf(std::move(tasks));
}

Task VX_UI_Scene::OnActiveBegin() {
  return Lead(Base::OnActiveBegin(), &IOnActiveBegin::OnActiveBegin, "VX/SceneBase/OnActiveBegin",
              "Finish OnActiveBegin");
}
Task VX_UI_Scene::OnActiveEnd() {
  return Lead(Base::OnActiveEnd(), &IOnActiveEnd::OnActiveEnd, "VX/SceneBase/OnActiveEnd", "Finish OnActiveEnd");
}
Task VX_UI_Scene::OnDeactiveBegin() {
  return Lead(Base::OnDeactiveBegin(), &IOnDeactiveBegin::OnDeactiveBegin, "VX/SceneBase/OnDeactiveBegin",
              "Finish OnDeactiveBegin");
}
Task VX_UI_Scene::OnDeactiveEnd() {
  return Lead(Base::OnDeactiveEnd(), &IOnDeactiveEnd::OnDeactiveEnd, "VX/SceneBase/OnDeactiveEnd",
              "Finish OnDeactiveEnd");
}
void VX_UI_Scene::OnActivated() {
  Base::OnActivated();
  const Ref<Scene> scene = Object()->GetScene();
  for (const Ref<IOnActivated>& part : TransformExtension::GetComponents<IOnActivated>(scene)) try {
      if (part && part != this) part->OnActivated();
    } catch (...) {
      LogException("a scene");
    }
  CoreLogic::BroadcastEventLessThanScene("VX/SceneBase/OnActivated", scene);
}
}  // namespace VX
