// Covers each scene change with five lines, or with the animations of the scenes themselves. A long change shows a
// loading screen. The way to the title has neither: a plain color covers it.
#pragma once

#include <optional>

#include "game/app/flow/game_manager.h"
#include "game/app/flow/loading/loading_manager.h"
#include "game/ui/popup/modal_manager.h"

namespace Live {
class SceneLoader final : public VX::VX_UI_SceneLoader {
 public:
  explicit SceneLoader(GameManager& manager) : manager_(manager) {}
  bool IsThere(const std::string& sceneName) const;  // also true while the list of scenes is not loaded yet
  static constexpr std::string_view IgnoreSceneLoadScreen[] = {"PreTitleScene", "TitleScene"};
  // Between scenes that share their background there is nothing to read.
  LoadingType GetLoadingTypeBySceneChangeMode(SceneChangeMode sceneMode) const;
  static bool IsSameCommonBg(const std::string& previousSceneName, const std::string& nextSceneName);

 protected:
  bool BeginsAnew(const std::string& sceneName) const override { return sceneName == "TitleScene"; }
  bool IsBuiltInScene(const std::string& sceneName) const override;
  std::string ConvertSceneNameToAssetKey(const std::string& sceneName) const override { return "scenes/" + sceneName; }
  Task OnSceneDeactiveLoadingBefore() override;
  Task OnSceneDeactiveLoading(Ref<VX::SceneBase> currentScene) override;
  Task OnSceneDeactiveLoadingAfter() override;
  Task OnSceneActiveLoading(Ref<VX::SceneBase> nextScene) override;
  Task OnSceneActiveLoadingAfter() override;
  Task AwaitGivingUp() override;
  void OnDownloadGivenUp(const std::string& sceneName) override { manager_.GiveUp(sceneName); }
  void OnSceneFailed(const std::string& sceneName) override;

 private:
  Task Move(Ref<VX::SceneBase> scene, Task (ITransition::*way)(TransitionData));
  void ChangeCommonBg(const Ref<VX::SceneBase>& nextScene) const;

  GameManager& manager_;
  TransitionData transition_;  // of the running change, and below its scenes; later requests do not modify them
  std::string from_, to_;
  Ref<Scene> covered_;  // the scene before, once nobody sees it
  TaskHandle showing_;  // the animations of the next scene
  std::optional<Blocked> blocked_;
  bool hasFailed_ = false;
};
}  // namespace Live
