// The way from scene to scene.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/scene_name.h"

namespace Live {
ACTION(LIVE_GameManagerChangeScene, const SceneName& scene, SceneChangeMode changeMode) {
  GameManager::Instance()->ChangeScene(scene, changeMode);
}
ACTION(LIVE_GameManager_BackScene) {  // a screen that was opened by itself leads home
  if (!GameManager::Instance()->BackScene()) GameManager::Instance()->ChangeScene("HomeScene");
}
ACTION(LeaveScenesSince, const SceneName& scene) {
  if (!GameManager::Instance()->BackFrom(scene)) GameManager::Instance()->ChangeScene("HomeScene");
}
// Asks the player whether to end the game.
ACTION(AskToEnd) { GameSystem::Instance()->AskToEnd(); }
}  // namespace Live
