// Leads a new player through the tutorial, which the server knows the present step of.
#include "game/app/flow/game_manager.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_process.h"

namespace Live::WakeUpProcess {
using namespace TutorialUtility;

Task TutorialTransitionCheck() {
  const int step = TutorialUtility::Step();
  if (step < TutorialStep_OpeningDownload || step >= TutorialStep_Name) co_return;
  // The stories and lessons before are left out until they are there: a new player begins with the name.
  WakeUpManager::Instance()->TransitionTo("TutorialNameScene");
}
}  // namespace Live::WakeUpProcess
