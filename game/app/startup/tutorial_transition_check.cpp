// Leads a new player through the tutorial. The server knows the step, so that it goes on after any interruption.
#include "game/api/api_call_manager.h"
#include "game/api/records/tutorial.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_process.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/player/settings/setting_utility.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/session.h"

namespace Live {
using namespace TutorialUtility;

static void LeadTo(const char* scene) {
  GameManager::Instance()->IsBackKeyEnabled = false;
  WakeUpManager::Instance()->TransitionTo(scene);
}
static void LeadToLive() {
  if (!SettingUtility::PrepareTestPlay()) Fail("there is no live for new players");
  Session<InGameLiveParameter>().InGameType = InGameType::TutorialLive;
  WakeUpManager::Instance()->TransitionTo("Master");  // where the back key pauses
}

static bool& AreSkipped() { return Session<Lessons>().areSkipped; }

Task WakeUpProcess::TutorialTransitionCheck() {
  const Ref<ApiCallManager> api = ApiCallManager::Instance();
  GameManager::Instance()->IsBackKeyEnabled = true;
  for (;;) {
    const int step = TutorialUtility::Step();
    switch (step) {
      case TutorialStep_OpeningDownload: co_return LeadTo("AdventureScene");  // which knows the story of each step
      case TutorialStep_OpeningStory:
        if (!AreSkipped()) co_return LeadTo("TutorialOperationScene");
        co_await api->TutorialStepLivePlaySetting(nullptr);
        break;
      case TutorialStep_LivePlaySetting:
        co_await api->TutorialLivePlay(nullptr);
        if (!AreSkipped()) co_return LeadToLive();
        co_await api->TutorialStepLivePlay(nullptr);
        break;
      case TutorialStep_LivePlay:
        if (!AreSkipped()) co_return LeadTo("AdventureScene");
        co_await api->TutorialLiveStepEvolveStory(nullptr);
        break;
      case TutorialStep_EvolveStory:
        co_await api->TutorialLivePlay(nullptr);  // the player's cards
        if (!AreSkipped()) co_return LeadTo("TutorialEvolveScene");
        co_await api->TutorialLiveStepEvolve(nullptr);
        break;
      case TutorialStep_Evolve:
        co_return LeadTo(std::exchange(AreSkipped(), false) ? "TutorialNameScene" : "AdventureScene");
      case TutorialStep_Name:
        if (!Session<Movie>().isFirstDownloadStart) LeadTo("TutorialMovieScene");
        co_return;
      default: co_return;
    }
    if (TutorialUtility::Step() <= step) Fail(Format("the tutorial does not go on after step {0}", step));
  }
}

void TutorialUtility::EndLive() {
  const Ref<ApiCallManager> api = ApiCallManager::Instance();
  api->StartApiCall(api->TutorialStepLivePlay([](const auto&) { WakeUpTransitionManager::GoOn(); }));
}
}  // namespace Live
