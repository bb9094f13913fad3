/*
 * Keeps one clock for the stage: Update takes the time of the song, notes whether it has jumped,
 * and passes it on to the director. With a song of its own, Awake creates that director, and Play
 * loads the complex and then repeats the song for as long as it runs. Without one, the concert
 * follows the ScoreEngine of the stage and rests when the game pauses.
 */
#include "game/gallery/concert.h"

#include <cstdlib>

#include "engine/files.h"
#include "engine/frame.h"
#include "engine/program.h"
#include "engine/tween.h"
#include "game/gallery/dancer.h"
#include "game/live/data/data_sources.h"
#include "game/live/in_game_core.h"

namespace Gallery {
REGISTER(Concert)

double Concert::moment = -1;
bool Concert::hasJumped = true;

void Concert::Awake() {
  SetFrameRate(60);
  if (const auto level = Program::Option("quality")) SetQuality(std::atoi(level->c_str()));
  else if (DrawsInSoftware() && !Program::Option("headless")) SetQuality(0);  // single pictures may take their time
  CueSheets::Add("music", Files::BuiltIn("sound/music.cue"), Files::BuiltIn("sound/music.bank"));
  from_ = float(std::atof(Program::Option("from").value_or("0").c_str()));
  // Lies more than 0.1 below any time from 0 on, so the first Update counts as a jump.
  moment = -1;  // nobody has seen any yet
  if (song_) {
    director_ = Own(new ScoreEngine);
    director_->IsAppealMotionExecute = [] { return true; };  // nobody plays badly here
  } else if (Live::InGame::InGameCore::Exist()) {
    Live::InGame::InGameCore::Instance()->PauseChanged.Add(this, &Concert::Rest);
  }
}

// Hair and confetti, too, stay in the air as they are.
void Concert::Rest(bool isPaused) {
  for (const Ref<Dancer>& dancer : Object()->GetAllBelow<Dancer>()) dancer->SetEnabled(!isPaused);
  for (const Ref<Particles>& particles : Object()->GetAllBelow<Particles>()) particles->SetEnabled(!isPaused);
}

void Concert::OnDestroy() { SetFrameRate(30); }

void Concert::Update() {
  // Until the song's own sound has moved past 0, the stage shows the moment at which it will
  // start.
  double now = !song_ || song_->Position() > 0 ? Now.music : from_;
  if (!song_ && ScoreEngine::OfStage()->ElapsedTime() == 0) now = 0;  // of a song before, the last moment stays in Now
  // Has to come before moment is overwritten. From 10.00 to 10.05 the song runs on; 10.20 or 9.99
  // is a jump.
  hasJumped = now < moment || now > moment + 0.1;
  moment = now;
  if (director_ && hasJumped) director_->Play(complex_, now);
  else if (director_) director_->Update(now);
  const ScoreEngine& director = *ScoreEngine::OfStage();
  if (std::exchange(since_, director.Present().since) != since_) hasJumped = true;
  const float fade = director.Fade();
  // Above 0 the picture fades to white, below 0 to black: -0.4 gives black at 0.4.
  fade_->color = fade > 0 ? Color(1, 1, 1, fade) : Color(0, 0, 0, -fade);
}

Task Concert::Play() {
  if (!song_) co_return;
  song_->LeadMusic();
  complex_ = Live::DataSources::LoadBuiltInComplex({.danceId = dance_});
  director_->Play(complex_, from_);
  if (Program::Option("from")) {  // somebody wants to see a moment, not an entrance
    cover_->Object()->SetActive(false);
  } else {
    // Each root is awaited in turn, so the cover starts to fade only after the last one.
    for (const Ref<GameObject>& root : Object()->GetScene()->Roots()) co_await DrawAhead(root, camera_->target);
    Animate(cover_, cover_->color.a, 0, 0.8f);
  }
  while (true) {
    song_->Play(from_);
    co_await Until([this] { return song_->GetStatus() == SoundSource::Ended; });
    // The chosen start holds for the first round only.
    from_ = 0;
    co_await Seconds(2);
  }
}
}  // namespace Gallery
