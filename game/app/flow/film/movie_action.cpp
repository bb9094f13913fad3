#include "game/app/flow/film/movie_action.h"

#include "engine/machine.h"
#include "engine/maths.h"
#include "engine/world.h"
#include "game/app/flow/film/movie_scene_controller.h"
#include "game/data/session/session.h"
#include "game/resources/loading/resource_manager.h"
#include "game/sound/sound_system.h"

namespace Live {
std::string LIVE_MovieAction::GetMoviePath() {
  constexpr const char* names[] = {"tutorialmovie", "test1280x720_1", "test960x540_1",
                                   "test960x540_2", "test768x432_1",  "test768x432_2"};
  return Format("common/movie/{0}.webm", names[int(MovieType)]);
}
float LIVE_MovieAction::MovieVolume() { return SoundSystem::Manager()->bgm.Volume(); }

// The player may change the volume while a film runs.
static Task FollowVolume(Ref<Film> movie) {
  for (; !movie->IsOver(); co_await NextFrame()) movie->volume = LIVE_MovieAction::MovieVolume();
}
void LIVE_MovieAction::Play(const Ref<Film>& movie, const std::string& assetKey) {
  SoundSystem::Manager()->StopAllVoice();
  movie->file = VX::VX_ResourceManager::Instance()->Logic()->GetLocalFilePath(assetKey);
  movie->volume = MovieVolume();
  movie->Play();
  movie->StartTask(FollowVolume(movie));
}
void LIVE_MovieAction::SetSeek(float second) {
  const Ref<GameObject> object = World::Find("movie");
  const Ref<Film> movie = object ? object->Get<Film>() : nullptr;
  if (movie && movie->Picture()) movie->Play(Clamp(movie->Position() + second, 0.0, movie->Length()));
}

ACTION(LIVE_MovieAction_PlayMovieAction, OwnerObject movie) {
  if (const auto film = movie.Get<Film>()) LIVE_MovieAction::Play(film, LIVE_MovieAction::GetMoviePath());
}
ACTION(LIVE_MovieAction_StopMovieAction, OwnerObject movie) {
  SoundSystem::Manager()->StopAllVoice();
  if (const auto film = movie.Get<Film>()) film->Stop();
  Session<MovieVisit>().isBackMovieScene = true;
}
}  // namespace Live
