// Which films there are, and how they are played.
#pragma once

#include "engine/film.h"
#include "game/framework/words.h"

namespace Live {
enum class MovieSizeType {
  TutorialMovie,
  Size1280x720_1,
  Size960x540_1,
  Size960x540_2,
  Size768x432_1,
  Size768x432_2,
};

namespace LIVE_MovieAction {
inline MovieSizeType MovieType = MovieSizeType::TutorialMovie;  // of the next PlayMovieAction
std::string GetMoviePath();                                     // its asset key
float MovieVolume();                                            // films are as loud as music
// Plays a film that has been downloaded. Voices end.
void Play(const Ref<Film>& movie, const std::string& assetKey);
void SetSeek(float second);  // from the present moment of the film on the object "movie"
}  // namespace LIVE_MovieAction
}  // namespace Live
