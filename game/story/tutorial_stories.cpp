// Actions that lead to the stories of the tutorial.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/story/script/script_manager.h"

namespace Live {
static void ReadTutorial(int script) {
  ScriptManager::Instance()->ScriptParam = ScriptParam(ScriptType::Tutorial, {script});
  GameManager::Instance()->ChangeScene("AdventureScene");
}
ACTION(LIVE_TutorialAction_TutorialADVSceneChangeAction, int id) { ReadTutorial(id * 10); }
// The one behind the first live.
ACTION(LIVE_TutorialAction_TutorialInGameADVSceneChangeAction) { ReadTutorial(20); }
}  // namespace Live
