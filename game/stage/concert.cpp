#include "game/stage/concert.h"

#include <cstdlib>

#include "engine/frame.h"
#include "engine/program.h"
#include "engine/tween.h"
#include "game/characters/dancer.h"
#include "game/live/data/data_sources.h"
#include "game/live/in_game_core.h"
#include "game/live/stage_moment.h"
#include "game/sound/sound_system.h"
#include "game/stage/stage_show.h"

namespace Live {
using Live::SoundSystem;
using Live::InGame::StageMoment;
REGISTER(Concert)

void Concert::Awake() {
  SetFrameRate(60);
  if (const auto level = Program::Option("quality")) SetQuality(std::atoi(level->c_str()));
  else if (DrawsInSoftware() && !Program::Option("headless")) SetQuality(0);  // single pictures may take their time
  StageMoment::moment = -1;                                                   // nobody has seen any yet
  if (!song_.empty()) {
    from_ = float(std::atof(Program::Option("from").value_or("0").c_str()));
    SoundSystem::Manager()->StopBgm(0.5f);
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
  Object()->GetBelow<StageShow>()->SetEnabled(!isPaused);
}

void Concert::OnDestroy() {
  if (const auto sounds = SoundSystem::Manager(); sounds && !song_.empty()) sounds->StopBgm(0.3f);
  SetFrameRate(30);
}

void Concert::Update() {
  // Of a song before, the last StageMoment::moment stays in Now.
  if (song_.empty()) isHeard_ = ScoreEngine::OfStage()->ElapsedTime() > 0;
  else isHeard_ |= SoundSystem::Manager()->ElapsedTimeBgm() > 0;
  const double now = isHeard_ ? Now.music : from_;
  StageMoment::hasJumped = now < StageMoment::moment || now > StageMoment::moment + 0.1;
  StageMoment::isResting = std::exchange(StageMoment::moment, now) == now;
  if (director_ && StageMoment::hasJumped) director_->Play(complex_, now);
  else if (director_) director_->Update(now);
  const ScoreEngine& director = *ScoreEngine::OfStage();
  if (std::exchange(since_, director.Present().since) != since_) StageMoment::hasJumped = true;
  const float fade = director.Fade();
  fade_->color = fade > 0 ? Color(vec3(flash_), fade) : Color(0, 0, 0, -fade);
}

Task Concert::Play() {
  if (song_.empty()) co_return;
  complex_ = Live::DataSources::LoadBuiltInComplex({.danceId = dance_});
  director_->Play(complex_, from_);
  if (Program::Option("from")) {  // somebody wants to see a StageMoment::moment, not an entrance
    cover_->Object()->SetActive(false);
  } else {
    for (const Ref<GameObject>& root : Object()->GetScene()->Roots()) co_await DrawAhead(root, camera_->target);
    Animate(cover_, cover_->color.a, 0, 0.8f);
  }
  while (true) {
    isHeard_ = false;
    SoundSystem::Manager()->isMusicVideo = true;
    SoundSystem::Manager()->PlayDance(song_, from_);
    co_await Until([] { return SoundSystem::Manager()->GetStatusBgm() == SoundSource::Ended; });
    from_ = 0;
    co_await Seconds(2);
  }
}
}  // namespace Live
