// Holds the present scene, and makes one change at a time. Who asks for another scene during a change cancels it; of
// all that were asked for meanwhile the last one follows.
//
//   class GameManager : public GameManagerBase<GameManager> { ... };
//   GameManager::Instance()->ChangeScene("HomeScene");
#pragma once

#include "game/framework/singleton.h"
#include "game/ui/scene/scene_loader.h"

namespace VX {
template <class T> class GameManagerBase : public SingletonBehaviour<T> {
 public:
  Ref<SceneBase> currentScene;  // that of the last change

  virtual void ChangeScene(const std::string& sceneName) {
    loadingWaitSceneName_ = sceneName;
    if (isSceneLoading()) sceneLoader().ChangeSceneCancel();
    else this->StartTask(ChangeSceneTask());
  }
  bool isSceneLoading() const { return !nowLoadingSceneName_.empty(); }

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
