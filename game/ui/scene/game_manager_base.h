// Holds the current scene and runs one scene change at a time. A request during a change cancels that change; when
// there are several requests, the last one follows.
//
//   class GameManager : public GameManagerBase<GameManager> { ... };
//   GameManager::Instance()->ChangeScene("HomeScene");
#pragma once

#include "game/framework/singleton.h"
#include "game/ui/scene/scene_loader.h"

namespace VX {
template <class T> class GameManagerBase : public SingletonBehaviour<T> {
 public:
  Ref<SceneBase> currentScene;  // the scene in which the last change has ended

  virtual void ChangeScene(const std::string& sceneName) {
    loadingWaitSceneName_ = sceneName;
    if (isSceneLoading()) sceneLoader().ChangeSceneCancel();
    else this->StartTask(ChangeSceneTask());
  }
  bool isSceneLoading() const { return !nowLoadingSceneName_.empty(); }
  bool isSceneAwaited() const { return !loadingWaitSceneName_.empty(); }  // another change follows

 protected:
  virtual VX_UI_SceneLoader& sceneLoader() = 0;
  virtual void OnSceneLoaded(Ref<SceneBase> loadedScene, bool /*isCancel*/) { currentScene = loadedScene; }

 private:
  Task ChangeSceneTask() {
    while (!loadingWaitSceneName_.empty()) {
      nowLoadingSceneName_ = std::exchange(loadingWaitSceneName_, {});
      const auto take = [this](Ref<SceneBase> scene, bool isCancel) { OnSceneLoaded(scene, isCancel); };
      co_await Contained(sceneLoader().ChangeSceneAsync(currentScene, nowLoadingSceneName_, take));
    }
    nowLoadingSceneName_.clear();
  }
  std::string nowLoadingSceneName_, loadingWaitSceneName_;
};
}  // namespace VX
