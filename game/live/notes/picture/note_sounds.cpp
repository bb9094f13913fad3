#include "game/live/notes/picture/note_sounds.h"

#include <algorithm>
#include <utility>

#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(NoteSounds)

using Sound = FixedSoundConst::FixedSoundType;
static constexpr float fade = 0.04f;

static Sound SoundOfTrace(const ChartNote& entry) {
  if (entry.isFlick) return Sound::SE_TRACE_OTHER_01_00;
  if (entry.duration < 0.5) return Sound::SE_TRACE_OTHER_01_01;
  return entry.duration < 1 ? Sound::SE_TRACE_OTHER_01_02 : Sound::SE_TRACE_OTHER_01_03;
}

void NoteSounds::Awake() {
  // Cue sheets load at first use, which must not happen during the song.
  for (const std::string& cue : {FixedSoundConst::SeNames[0], FixedSoundConst::CALL_SECRET_01})
    if (const Ref<SoundSourceCue> sound = SoundSystem::Manager()->PlaySe(cue, true, 0)) sound->Stop();
}

void NoteSounds::OnDestroy() {
  for (Held& held : held_) End(held.sound);
  End(call_);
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
  NoteBase& note = judgement.note;
  const ChartNote& entry = note.Entry();
  std::optional<Sound> sound;  // none: that of the judgement
  if (judgement.result >= TimingResultType::Great) {
    const bool isSecond = entry.isDual && std::exchange(pair_, note.JustTime()) == note.JustTime();
    if (isSecond) sound = Sound::SE_NOTES_DUAL;
    else if (entry.type == NotesType::Rush) sound = Sound::SE_NOTES_RUSH;
    else if (entry.type == NotesType::Trace) sound = SoundOfTrace(entry);
  }
  const auto sounds = SoundSystem::Manager();
  const Ref<SoundSourceCue> source =
      sound ? sounds->PlayInGameFixedSE(*sound) : sounds->PlayTapSE(judgement.result, game_->data.IsFeverMode);
  if (source && sound == Sound::SE_NOTES_RUSH) source->SetPitch(1 + 0.02f * float(entry.taps - note.TapsLeft()));
  if (note.IsPressed() && !entry.isFlick) Hold(note);
}

void NoteSounds::Hold(NoteBase& note) {
  const Sound sound = note.Entry().type == NotesType::Long ? Sound::SE_NOTES_LONG_LOOP : Sound::SE_NOTES_SLIDE_LOOP;
  for (Held& held : held_)
    if (!held.sound) return void(held = {&note, SoundSystem::Manager()->PlayInGameFixedSE(sound)});
}

void NoteSounds::OnActionEnded(const NoteBase& note) {
  if (note.Progress() < 1 || note.Entry().isFlick) return;
  const bool isHold = note.Entry().type == NotesType::Long;
  // Two holds that end together make one sound.
  SoundSystem::Manager()->PlayInGameFixedSE(isHold ? Sound::SE_NOTES_LONG_END : Sound::SE_TRACE_07, false);
}

void NoteSounds::LateUpdate() {
  if (!game_) return;
  for (Held& held : held_)
    if (held.sound && !held.sound->IsStopping() && !(held.note && held.note->IsPressed())) End(held.sound);
  const double before = std::exchange(time_, game_->notes.ElapsedTime());
  Call(before);
  // The clock may stand still for one frame without a pause.
  stillFrames_ = time_ == before ? stillFrames_ + 1 : 0;
  if (const bool isResting = stillFrames_ > 1; std::exchange(isResting_, isResting) != isResting) Rest();
}

void NoteSounds::Call(double before) {
  if (call_ && (time_ < before || !game_->IsMusicGamePlaying() || (callEnd_ > 0 && time_ >= callEnd_))) End(call_);
  if (!game_->IsMusicGamePlaying() || game_->Parameter().inGameType == InGameType::MV) return;
  const double since = std::max(before, time_ - 0.5);  // a song may start after the first calls
  for (const ChartCall& call : game_->Parameter().complex->chart.calls) {
    if (call.time <= since || call.time > time_) continue;
    call_ = SoundSystem::Manager()->PlayCallVoice(call.cue);
    callEnd_ = call.endTime;
  }
}

void NoteSounds::Rest() {
  const auto rest = [this](const Ref<SoundSourceCue>& sound) {
    if (!sound) return;
    if (isResting_) sound->Pause();
    else sound->Resume();
  };
  for (const Held& held : held_) rest(held.sound);
  rest(call_);
}
}  // namespace Live::InGame
