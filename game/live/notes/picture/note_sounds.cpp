#include "game/live/notes/picture/note_sounds.h"

#include <algorithm>
#include <utility>

#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(NoteSounds)

using Sound = FixedSoundConst::FixedSoundType;
static constexpr float fade = 0.04f;

static Sound SoundOfTrace(double duration) {
  if (duration < 0.3) return Sound::SE_TRACE_OTHER_01_00;
  if (duration < 0.5) return Sound::SE_TRACE_OTHER_01_01;
  return duration < 1 ? Sound::SE_TRACE_OTHER_01_02 : Sound::SE_TRACE_OTHER_01_03;
}

void NoteSounds::Awake() {
  // Cue sheets load at first use, which must not happen during the song.
  for (const std::string& cue : {FixedSoundConst::SeNames[0], FixedSoundConst::CALL_SECRET_01})
    if (const Ref<SoundSourceCue> sound = SoundSystem::Manager()->PlaySe(cue, true, 0)) sound->Stop();
}

void NoteSounds::OnDestroy() {
  for (Held& held : held_) End(held.sound);
  for (const Call& call : calls_) End(call.sound);
}

void NoteSounds::End(const Ref<SoundSourceCue>& sound) {
  if (sound) sound->Stop(fade);
}

void NoteSounds::Follow(MusicGameManager& game) {
  game_ = &game;
  game.Judged.Add(this, &NoteSounds::OnJudged);
  game.ActionEnded.Add(this, [this](const NoteBase& note, TimingResultType) { OnActionEnded(note); });
}

void NoteSounds::OnJudged(const Judgement& judgement) {
  if (judgement.result <= TimingResultType::Miss) return;
  const auto sounds = SoundSystem::Manager();
  sounds->PlayTapSE(judgement.result, game_->data.IsFeverMode);
  const ChartNote& entry = judgement.note.Entry();
  if (entry.type == NotesType::Trace) sounds->PlayNoteSE(SoundOfTrace(entry.duration));
  if (judgement.note.IsPressed() && !entry.isFlick) Hold(judgement.note);
}

void NoteSounds::Hold(NoteBase& note) {
  const Sound sound = note.Entry().type == NotesType::Long ? Sound::SE_NOTES_LONG_LOOP : Sound::SE_NOTES_SLIDE_LOOP;
  for (Held& held : held_)
    if (!held.sound) return void(held = {&note, SoundSystem::Manager()->PlayNoteSE(sound)});
}

void NoteSounds::OnActionEnded(const NoteBase& note) {
  // Two that end together make one sound.
  if (note.Progress() >= 1) SoundSystem::Manager()->PlayNoteSE(Sound::SE_NOTES_LONG_END, false);
}

void NoteSounds::LateUpdate() {
  if (!game_) return;
  for (Held& held : held_)
    if (held.sound && !held.sound->IsStopping() && !(held.note && held.note->IsPressed())) End(held.sound);
  const double before = std::exchange(time_, game_->notes.ElapsedTime());
  CallOut(before);
  // The clock may stand still for one frame without a pause.
  stillFrames_ = time_ == before ? stillFrames_ + 1 : 0;
  if (const bool isResting = stillFrames_ > 1; std::exchange(isResting_, isResting) != isResting) Rest();
}

void NoteSounds::CallOut(double before) {
  const bool isOver = time_ < before || !game_->IsMusicGamePlaying();
  std::erase_if(calls_, [&](const Call& call) {
    const bool isDue = isOver || (call.end > 0 && time_ >= call.end);
    if (isDue) End(call.sound);
    return isDue || !call.sound;
  });
  if (!game_->IsMusicGamePlaying() || game_->Parameter().inGameType == InGameType::MV) return;
  const double since = std::max(before, time_ - 0.5);  // a song may start after the first calls
  for (const ChartCall& call : game_->Parameter().complex->chart.calls) {
    if (call.time <= since || call.time > time_) continue;
    calls_.push_back({SoundSystem::Manager()->PlayCallVoice(call.cue), call.endTime});
  }
}

void NoteSounds::Rest() {
  const auto rest = [this](const Ref<SoundSourceCue>& sound) {
    if (!sound) return;
    if (isResting_) sound->Pause();
    else sound->Resume();
  };
  for (const Held& held : held_) rest(held.sound);
  for (const Call& call : calls_) rest(call.sound);
}
}  // namespace Live::InGame
