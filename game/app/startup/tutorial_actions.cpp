// An action for the first start.
#include "engine/machine.h"
#include "engine/world.h"
#include "game/app/flow/film/movie_action.h"
#include "game/app/flow/game_system.h"
#include "game/app/startup/tutorial_utility.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/session/session.h"

namespace Live {
// The film plays while the start goes on with the download. For a player who is no longer new, it is all that happens.
ACTION(LIVE_TutorialAction_CallApiTutorialStepEndAction) {
  constexpr const char* film = "common/movie/tutorialmovie.webm";
  const Ref<Film> movie = World::Find("movie")->Get<Film>();
  GameSystem::Instance()->LoadingManager()->MultipleDownload({film}, [=](bool) {
    if (movie) LIVE_MovieAction::Play(movie, film);
    if (TutorialUtility::Step() != TutorialUtility::TutorialStep_Name) return;
    Session<TutorialUtility::Movie>().isFirstDownloadStart = true;
    WakeUpTransitionManager::GoOn();
  });
}
}  // namespace Live
