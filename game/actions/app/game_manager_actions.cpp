// The way from scene to scene.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/scene_name.h"
#include "game/data/player/settings/setting_utility.h"

namespace Live {
ACTION(LIVE_GameManager_IsExistBackScene, EventName possibleEvent, EventName impossibleEvent) {
  Send(GameManager::Instance()->IsExistBackScene() ? possibleEvent : impossibleEvent);
}
ACTION(LIVE_GameManager_GetCurrentSceneName, std::string& getSceneName) {
  getSceneName = GameManager::Instance()->CurrentSceneName();
}
// Leads to a live in which the player tries the timing of the settings.
ACTION(LIVE_SettingUtility_ExecuteTestPlay) {
  if (SettingUtility::PrepareTestPlay()) GameManager::Instance()->ChangeScene("Master");
}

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
