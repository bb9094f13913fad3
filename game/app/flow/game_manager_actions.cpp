// What state machines can do with the flow of scenes.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"

namespace Live {
class LIVE_GameManagerChangeScene : public Action {
  FIELDS_OF(LIVE_GameManagerChangeScene, Action, scene, changeMode)
  In<std::string> scene;
  In<SceneChangeMode> changeMode;

  After OnEnter() override {
    GameManager::Instance()->ChangeScene(*scene, *changeMode);
    return Finished;
  }
};
REGISTER(LIVE_GameManagerChangeScene)

class LIVE_GameManager_BackScene : public Action {
  After OnEnter() override {
    GameManager::Instance()->BackScene();
    return Finished;
  }
};
REGISTER(LIVE_GameManager_BackScene)

class LIVE_GameManager_IsExistBackScene : public Action {
  FIELDS_OF(LIVE_GameManager_IsExistBackScene, Action, possibleEvent, impossibleEvent)
  EventName possibleEvent, impossibleEvent;

  After OnEnter() override {
    Send(GameManager::Instance()->IsExistBackScene() ? possibleEvent : impossibleEvent);
    return Finished;
  }
};
REGISTER(LIVE_GameManager_IsExistBackScene)

class LIVE_GameManager_GetCurrentSceneName : public Action {
  FIELDS_OF(LIVE_GameManager_GetCurrentSceneName, Action, getSceneName)
  Out<std::string> getSceneName;

  After OnEnter() override {
    getSceneName = GameManager::Instance()->CurrentSceneName();
    return Finished;
  }
};
REGISTER(LIVE_GameManager_GetCurrentSceneName)

// Of several states that wait for the back key, the one that was entered last gets it.
class LIVE_GameManager_OnBackKey : public Action {
  FIELDS_OF(LIVE_GameManager_OnBackKey, Action, _event)
  EventName _event;

  After OnEnter() override {
    GameManager::Instance()->AddBackKeyAction(this, [this] {
      if (_event) Send(_event);
      else Finish();
    });
    return Stays;
  }
  void OnExit() override {
    if (GameManager::Exist()) GameManager::Instance()->RemoveBackKeyAction(this);
  }
};
REGISTER(LIVE_GameManager_OnBackKey)
}  // namespace Live
