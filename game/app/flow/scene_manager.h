// Adds scenes to the present one, like the parts of a viewer, and tells when all of them are there:
//
//   SceneManager::Instance()->Change("Stage", {"screens/stage-light", "screens/stage-floor"});
#pragma once

#include "engine/world.h"
#include "game/framework/singleton.h"

namespace Live {
// How dark it is over the added scenes. Whoever draws it calls Draw in each frame.
class FadeFilter {
 public:
  bool Enable = true;
  float fadeAlpha = 0;
  bool isFadeIn = false, isFadeOut = false;
  void SetAlpha(float alpha) { fadeAlpha = alpha; }
  void SetFadeIn() { isFadeIn = true, isFadeOut = false; }   // becomes clear
  void SetFadeOut() { isFadeIn = false, isFadeOut = true; }  // becomes dark
  void Draw();
};

class SceneManager final : public VX::SingletonBehaviour<SceneManager> {
 public:
  FadeFilter fadeFilter;

  void Change(const std::string& name, const std::vector<std::string>& scenes);
  void Unload(const std::vector<std::string>& scenes, bool fade);
  bool IsLoaded() const;  // also when one of them could not be loaded, which the log tells
  bool IsCurrentSceneName(std::string_view name) const { return currentSceneName_ == name; }  // of a complete change
  void Update() override;

 private:
  std::vector<Ref<Scene>> scenes_;
  bool isChange_ = false;
  std::string currentSceneName_, nextSceneName_;
};
}  // namespace Live
