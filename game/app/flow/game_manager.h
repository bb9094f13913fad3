// Leads from screen to screen, knows the way back, and gives the back key to whoever is in front:
//
//   GameManager::Instance()->ChangeScene("MusicSelectScene");
//   GameManager::Instance()->BackScene();
//
// A request during a change takes its place. A change that fails tells the player why, and leads back to a screen that
// works.
#pragma once

#include "game/app/flow/transition.h"
#include "game/ui/scene/game_manager_base.h"

namespace Live {
class GameManager final : public VX::GameManagerBase<GameManager> {
  FIELDS_OF(GameManager, VX::GameManagerBase<GameManager>)

 public:
  SceneMenuType sceneMenuType = SceneMenuType::None;  // of the active scene
  std::string CurrentSceneName() const;               // empty: none has been shown
  bool IsChanging() const { return isSceneLoading(); }

  void ChangeScene(const std::string& nextSceneName) override { ChangeScene(nextSceneName, SceneChangeMode::Fade); }
  void ChangeScene(const std::string& nextSceneName, SceneChangeMode nextSceneChangeMode);
  bool IsThere(const std::string& sceneName) const;  // false: this version of the game has no such screen
  bool BackScene();                                  // false: there is no way back
  bool IsExistBackScene() const { return !sceneStack_.empty(); }
  void BackToTitleScene();
  void GiveUp(const std::string& sceneName = {});  // the way there, and back to the last screen that was seen
  void CallSceneOnActive();  // leads the program's first scene through its phases, once it is there

  // The back key calls the action that was added last, as long as its owner lives.
  void AddBackKeyAction(Ref<Thing> owner, std::function<void()> action);
  void RemoveBackKeyAction(const Thing* owner);
  bool IsBackKeyEnabled = true;  // false: only popups and the title hear it, as in the tutorial
  void BackKeyProcess();

  void Update() override;
  void OnApplicationQuit() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;
  VX::VX_UI_SceneLoader& sceneLoader() override;
  void OnSceneLoaded(Ref<VX::SceneBase> loadedScene, bool isCancel) override;

 private:
  friend class SceneLoader;
  struct SceneLoadData {
    std::string sceneName;
    SceneChangeMode sceneChangeMode = SceneChangeMode::Fade;
  };
  struct BackKeyAction {
    Ref<Thing> owner;
    std::function<void()> action;
  };
  void ForgetUnseenChange();
  void DoBaseChangeScene(const SceneLoadData& next, TransitionDirection direction);
  void OnSceneFailed(const std::string& sceneName);

  std::string seenSceneName_;              // of the last scene that the player has seen
  std::vector<SceneLoadData> sceneStack_;  // the way back
  std::vector<SceneLoadData> seenStack_;   // the way back from the last scene that the player has seen
  TransitionData nextTransition_;
  int changes_ = 0;  // of scenes that the player has seen
  std::vector<BackKeyAction> backKeyActions_;
  Own<VX::VX_UI_SceneLoader> sceneLoader_;
};
}  // namespace Live
