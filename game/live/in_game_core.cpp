#include "game/live/in_game_core.h"

#include <cstdlib>

#include "engine/program.h"
#include "game/live/data/data_sources.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
void InGameCore::OnInitialize() {
  keys_.Open();
  scoreEngine.IsAppealMotionExecute = [this] { return musicGame.IsAppealMotionExecute(); };
  scoreEngine.IsFailMotionExecute = [this] { return musicGame.IsFailMotionExecute(); };
  musicGame.LinkedEvent.Add(this, [this](const std::string& id) { scoreEngine.PlayEvent(id); });
}

void InGameCore::OnDestroy() {
  Clear();
  keys_.Close();
  SingletonBehaviour::OnDestroy();
}

void InGameCore::StartGame() {
  Clear();
  course_ = PlayLive();
}

void InGameCore::Clear() {
  course_.End();
  musicGame.Clear();
  keys_.LetGo();
  scoreEngine.Clear();
  scoreTime.ResetScoreTime();
  scoreTime.SetTimeMode(ScoreTime::TimeMode::None);  // other music may lead until the song begins
  isHeard_ = false;
  if (const auto sounds = SoundSystem::Manager()) sounds->StopBgm(0);
  if (isPaused_) PauseChanged(isPaused_ = false);
}

Task InGameCore::PlayLive() {
  Answer<std::shared_ptr<const Complex>> complex;
  DataSources::LoadComplex({.scoreName = parameter.ScoreResource,
                            .danceId = std::atoi(parameter.DanceResource.c_str()),
                            .attribute = int(parameter.MusicAttribute)},
                           this, complex);
  game.complex = co_await complex;
  if (!game.complex) {
    Finished(Outcome::NotPlayable);
    co_return;
  }
  SoundSystem::Manager()->isMusicVideo = game.inGameType == InGameType::MV;
  scoreEngine.Play(game.complex);
  musicGame.OnGameStart(game);
  if (prepareScene) co_await prepareScene();

  scoreTime.SetTimeMode(ScoreTime::TimeMode::Sound);
  SoundSystem::Manager()->PlayDance(parameter.MusicResource);
  co_await Until([this] { return IsMusicOver() || musicGame.IsGameOver(); });
  const bool isOver = scoreEngine.isGameOver = musicGame.IsGameOver();
  musicGame.MusicEnd();
  SoundSystem::Manager()->StopBgm(isOver ? 0.5f : 2);
  if (celebrate && !isOver && game.inGameType != InGameType::MV) co_await celebrate();
  Finished(isOver ? Outcome::GameOver : Outcome::Clear);
}

bool InGameCore::IsMusicOver() const {
  const bool hasTime = parameter.MusicPlayTime > 0;
  return SoundSystem::Manager()->GetStatusBgm() == SoundSource::Ended ||
         (hasTime && scoreTime.ElapsedTime() >= parameter.MusicPlayTime / 1000.0);
}

void InGameCore::Update() {
  if (isPaused_) return TakeFingers();
  if (IsPlaying() && scoreTime.Update()) {
    scoreEngine.Update(scoreTime.ElapsedTime());
    if (!std::exchange(isHeard_, true)) {
      Program::MarkTouches("song", scoreTime.ElapsedTime());
      if (Program::Option("live")) Program::CountSeconds(scoreTime.ElapsedTime());
    }
    TakeFingers();
  }
  course_.Step();
}

void InGameCore::TakeFingers() {
  const double time = scoreTime.ElapsedTime();
  ReadFingers(time, fingers_);
  // Who holds a note through a pause goes on with it, and who leaves it there has let go.
  if (isPaused_) std::erase_if(fingers_, [](const FingerMove& finger) { return !finger.IsLifted(); });
  keys_.Aim(fingers_, musicGame.notes, time);
  musicGame.Update(time, fingers_);
}

// ---- pause

void InGameCore::SetPause(bool isPaused) {
  if (isPaused == isPaused_ || !IsPlaying()) return;
  isPaused_ = isPaused;
  const auto sounds = SoundSystem::Manager();
  isPaused ? sounds->PauseBgm() : sounds->ResumeBgm();
  PauseChanged(isPaused);
}

// Who comes back finds the pause, and goes on when he is ready.
void InGameCore::OnApplicationPause(bool isPaused) {
  if (isPaused) SetPause(true);
}
void InGameCore::OnApplicationFocus(bool isFocused) {
  if (!isFocused) SetPause(true);
}
}  // namespace Live::InGame
