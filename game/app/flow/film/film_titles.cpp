// Words over a film. Each title is an object that is there from one moment of the film to another.
#include "engine/film.h"
#include "game/framework/words.h"

namespace Live {
class FilmTitles : public Component {
  FIELDS_OF(FilmTitles, Component, film_, bpm_, firstBeat_, titles_)

 public:
  struct Title {
    Ref<GameObject> title;
    float from = 0, to = 0;  // in beats of the film's song
    FIELDS(Title, title, from, to)
  };

  void Update() override {
    const bool isPlaying = film_->GetStatus() == SoundSource::Playing;
    const double beat = (film_->Position() - firstBeat_) * bpm_ / 60;
    for (const Title& one : titles_) one.title->SetActive(isPlaying && beat >= one.from && beat < one.to);
  }

 private:
  Ref<Film> film_;
  float bpm_ = 120, firstBeat_ = 0;  // the latter in seconds
  std::vector<Title> titles_;
};
REGISTER(FilmTitles)
}  // namespace Live
