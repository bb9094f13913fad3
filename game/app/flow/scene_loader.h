// Covers each change of scenes: with five lines, or with the movements of the scenes themselves. What takes longer than
// a moment shows a loading screen.
#pragma once

#include <optional>

#include "game/app/flow/game_manager.h"
#include "game/ui/popup/modal_manager.h"

namespace Live {
class SceneLoader final : public VX::VX_UI_SceneLoader {
 public:
  explicit SceneLoader(GameManager& manager) : manager_(manager) {}
  bool IsThere(const std::string& sceneName) const;  // true as long as nobody knows

 protected:
  bool IsBuiltInScene(const std::string& sceneName) const override;
  std::string ConvertSceneNameToAssetKey(const std::string& sceneName) const override { return "scenes/" + sceneName; }
  Task OnSceneDeactiveLoadingBefore() override;
  Task OnSceneDeactiveLoading(Ref<VX::SceneBase> currentScene) override;
  Task OnSceneActiveLoading(Ref<VX::SceneBase> nextScene) override;
  Task OnSceneActiveLoadingAfter() override;
  void OnSceneFailed(const std::string& sceneName) override;

 private:
  Task Move(Ref<VX::SceneBase> scene, Task (ITransition::*way)(TransitionData));

  GameManager& manager_;
  TransitionData transition_;  // of the change under way, whatever is asked for meanwhile
  std::optional<Blocked> blocked_;
  bool hasFailed_ = false;
};
}  // namespace Live
