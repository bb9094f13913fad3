// Stories for new players lead to lessons and back.
#include "game/api/api_call_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/script/story_commands.h"

namespace Live {
// Each lesson leaves the story in its own way: actions 1 and 2 make an API call that is given goOn
// to continue with, and action 3 changes the scene directly.
class AdventureTutorialActionManager : public Component {
 public:
  void Awake() override {
    TutorialActionCommand::OnExecute.Add(this, [](int action) {
      const Ref<ApiCallManager> api = ApiCallManager::Instance();
      // Other numbers are turned away before Hold, otherwise the story would be held with nothing
      // here to lead it on.
      if (action < 1 || action > 3) return;
      AdventureManager::Hold(AdventureManager::Phase::Ending);
      const auto goOn = [](const auto&) { WakeUpTransitionManager::GoOn(); };
      if (action == 1) api->StartApiCall(api->TutorialStepOpeningStory(goOn));
      if (action == 2) api->StartApiCall(api->TutorialLiveStepEvolveStory(goOn));
      if (action == 3) GameManager::Instance()->ChangeScene("TutorialNameScene");
    });
  }
};
REGISTER(AdventureTutorialActionManager)
}  // namespace Live
