#include "game/live/tutorial_note_manager.h"

namespace Live::InGame {
static constexpr double kAhead = NoteConst::ScoreLoadOffsetSec;

void TutorialNoteManager::OnInitialize() {
  oldFrameRate_ = Object()->GetScene()->FrameRate();
  Object()->GetScene()->SetFrameRate(NoteConst::frameRate);  // the frame rate of a live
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
}

void TutorialNoteManager::Show(float speed, double wait, double round, std::vector<ChartNote> notes) {
  game.OnGameStart({.complex = std::make_shared<Complex>(), .notes = {.noteSpeed = speed, .isAutoPlay = true}});
  notes_ = std::move(notes);
  round_ = round;
  began_ = Now.time + wait;
  next_ = 0;
}

void TutorialNoteManager::Update() {
  if (notes_.empty() || Now.time < began_) return;
  const double time = Now.time - began_;
  if (time >= next_) {  // the last round is over
    for (ChartNote& note : notes_) {
      if (next_ > 0) note.time += round_;
      game.notes.CreateNote(note);
    }
    next_ += round_;
  }
  game.Update(time, {});
}
}  // namespace Live::InGame
