#include "game/app/flow/scene_manager.h"

#include <algorithm>

namespace Live {
void FadeFilter::Draw() {
  if (!Enable) return;
  fadeAlpha = Clamp01(fadeAlpha + (isFadeOut ? 0.06f : 0) - (isFadeIn ? 0.05f : 0));
  if (fadeAlpha <= 0) isFadeIn = false;
}

void SceneManager::Change(const std::string& name, const std::vector<std::string>& scenes) {
  nextSceneName_ = name;
  isChange_ = true;
  scenes_.clear();
  for (const std::string& scene : scenes) scenes_.push_back(Scene::Load(scene));
  fadeFilter.SetAlpha(1);
}
void SceneManager::Unload(const std::vector<std::string>& scenes, bool fade) {
  scenes_.clear();
  for (const std::string& scene : scenes)
    if (const Ref<Scene> loaded = Scene::Find(scene)) loaded->Unload();
  fadeFilter.isFadeIn = fade;
}
bool SceneManager::IsLoaded() const {
  return std::ranges::all_of(scenes_, [](const Ref<Scene>& scene) { return !scene || scene->IsLoaded(); });
}
void SceneManager::Update() {
  if (!isChange_ || !IsLoaded()) return;
  isChange_ = false;
  currentSceneName_ = nextSceneName_;
  fadeFilter.SetFadeIn();
}
}  // namespace Live
