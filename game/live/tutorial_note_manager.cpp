/*
 * Repeats a small set of notes, either playing them itself or leaving them to the player. Show
 * sets the notes and the timing, and Update starts each round through BeginRound. In a loop the
 * next start is known at once; in practice it is known only when the last note is gone and
 * EndRound has run. Times count from began_, and Update does nothing before it.
 */
#include "game/live/tutorial_note_manager.h"

namespace Live::InGame {
static constexpr double kAhead = NoteConst::ScoreLoadOffsetSec;
static constexpr int patience = 2;  // failures after which the notes are shown again
// As next_ this marks a practice round that is still running, which Update recognises by comparing
// for equality.
static constexpr double never = 1e9;

void TutorialNoteManager::OnInitialize() {
  oldFrameRate_ = Object()->GetScene()->FrameRate();
  Object()->GetScene()->SetFrameRate(NoteConst::frameRate);  // the frame rate of a live
  game.Judged.Add(this,
                  [this](const Judgement& judgement) { hasFailed_ |= judgement.result < TimingResultType::Good; });
  // Letting go too soon fails the round even after a good start: 0.2 s of a hold of 0.8 s is a
  // progress of 0.25.
  game.ActionEnded.Add(this, [this](const NoteBase& note, TimingResultType) {
    constexpr float enough = 0.7f;  // of a hold or a trace
    hasFailed_ |= note.Progress() < enough;
  });
}
void TutorialNoteManager::OnFinalize() {
  if (hasKeys_) keys_.Close();
  Object()->GetScene()->SetFrameRate(oldFrameRate_);
}

void TutorialNoteManager::StartAutoPlay(NotesType type, int savedNoteSpeed) {
  constexpr double noteInterval = 2.6;
  ChartNote note{.type = type, .time = kAhead, .position = PlayArea::At({0.5f, 0.6f})};
  if (type == NotesType::Long) note.duration = 0.6;
  if (type == NotesType::Rush) {
    note.taps = 4;
    note.tapInterval = 0.3;
  }
  if (type == NotesType::Trace) {
    const vec2 ends[] = {PlayArea::At({0.35f, 0.45f}), PlayArea::At({0.65f, 0.75f})};
    note.position = ends[0];
    note.path = Chart::BendPath(ends);
    note.duration = 1;
  }
  Show(float(savedNoteSpeed), 0.5, noteInterval, {note});
}

std::vector<ChartNote> TutorialNoteManager::ChainOf(std::vector<vec2> places) {
  constexpr double interval = 0.16;
  std::vector<ChartNote> taps;
  // The size before the push numbers the tap, so the taps are due at kAhead, then 0.16 and 0.32 s
  // later.
  for (const vec2 place : places) taps.push_back({.time = kAhead + double(taps.size()) * interval, .position = place});
  return taps;
}
void TutorialNoteManager::StartChainPlay() {
  constexpr float fastest = 100;
  Show(fastest, 0.3, 2.6,
       ChainOf({PlayArea::At({0.4f, 0.6f}), PlayArea::At({0.5f, 0.6f}), PlayArea::At({0.6f, 0.6f})}));
}

void TutorialNoteManager::StartSpeedSample(float speed) {
  constexpr double interval = 0.3;
  std::vector<ChartNote> taps;
  for (const float x : {0.3f, 0.5f, 0.7f})
    taps.push_back({.time = kAhead + double(taps.size()) * interval, .position = PlayArea::At({x, 0.7f})});
  Show(speed, 0.3, 2.7, std::move(taps));
}

void TutorialNoteManager::StopAutoPlay() {
  game.Clear();
  notes_.clear();
  isPlayersTurn_ = false;
}

void TutorialNoteManager::Show(float speed, double wait, double round, std::vector<ChartNote> notes) {
  // The song is empty, because BeginRound creates the notes itself.
  game.OnGameStart({.complex = std::make_shared<Complex>(), .notes = {.noteSpeed = speed, .isAutoPlay = true}});
  notes_ = std::move(notes);
  interval_ = round;
  began_ = Now.time + wait;
  round_ = next_ = 0;
  isPractice_ = isPlayersTurn_ = false;
}

void TutorialNoteManager::Practise(float speed, double wait, std::vector<ChartNote> notes) {
  if (!std::exchange(hasKeys_, true)) keys_.Open();
  constexpr double rest = 0.5;
  Show(speed, wait, rest, std::move(notes));
  // Must follow Show, which resets it.
  isPractice_ = true;
  // As if he had just failed twice, so that the first round is shown to him.
  failures_ = patience;
}

void TutorialNoteManager::BeginRound(double time) {
  if (isPractice_) {
    // From two failures the course is: shown, with the count back at 0, then his turn until he has
    // failed twice more.
    isPlayersTurn_ = hasAutomaticPlayer || failures_ < patience;
    if (!isPlayersTurn_) failures_ = 0;
    hasFailed_ = false;
    NoteParameter parameter = game.notes.Parameter();
    parameter.isAutoPlay = hasAutomaticPlayer || !isPlayersTurn_;
    game.notes.SetupGameParameter(parameter);
  }
  for (ChartNote& note : notes_) {
    // The notes keep the times of the previous round, so they move only by the difference. Rounds
    // at 0, 2.6 and 5.2 shift them by 0, 2.6 and 2.6.
    note.time += time - round_;
    game.notes.CreateNote(note);
  }
  round_ = time;
  next_ = isPractice_ ? never : time + interval_;
}

void TutorialNoteManager::EndRound(double time) {
  next_ = time + interval_;
  if (!isPlayersTurn_) return;
  if (hasFailed_) ++failures_;
  else notes_.clear();
  // Comes last, because a listener may call Practise, and anything set after it would spoil the
  // new start.
  Tried(!hasFailed_);
}

void TutorialNoteManager::Update() {
  if (Now.time < began_) return;
  const double time = Now.time - began_;
  const bool hasNotes = game.notes.activeNoteList.begin() != nullptr;
  if (!notes_.empty() && next_ == never && !hasNotes) return EndRound(time);  // whoever hears of it may begin anew
  // Passes the planned start and not the current time, so that late frames do not add up over the
  // rounds.
  if (!notes_.empty() && time >= next_) BeginRound(next_);
  fingers_.clear();
  if (isPlayersTurn_) {
    ReadFingers(time, fingers_);
    // Undoes the placement of the notes on the screen: with centre 100 and scale 2, a touch at 160
    // becomes 30. Both Aim and the game get the converted position.
    for (FingerMove& finger : fingers_) finger.position = (finger.position - centre) / scale;
    keys_.Aim(fingers_, game.notes, time);
  }
  game.Update(time, fingers_);
}
}  // namespace Live::InGame
