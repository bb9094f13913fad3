// Draws single notes, hits and judgements. Later ones cover earlier ones.
#pragma once

#include "game/live/notes/note_base.h"
#include "game/live/notes/picture/pen.h"

namespace Live::InGame {
// The short effect of a judgement.
struct Hit {
  enum { Tap, Star, Flick, Hold, Trace, Rapid } kind = Tap;  // the kind of the note
  int note = -1;                                             // the number of the note
  TimingResultType result = TimingResultType::None;
  double since = -1e9;
  vec2 place{0};
  vec2 way{0};  // direction in which a finished trace or flick flies on
  float degrees = 0;
  vec2 wordPlace{0};
  bool hasWord = true, hasStars = false, isHealing = false;
};

class NotePictures {
 public:
  float size = 1;     // scale of heads and rings
  double beat = 0.5;  // length of a beat in seconds

  void Find();
  static Hit HitOf(const NoteBase& note, TimingResultType result, double time);

  void DrawTogether(Pen& pen, const NoteBase& a, const NoteBase& b, double now, float alpha) const;
  void DrawPath(Pen& pen, const NoteBase& note, double now) const;
  // Rings close at a constant speed and reach the rim of the head exactly at the note's time.
  void DrawRings(Pen& pen, const NoteBase& note, double now) const;
  void DrawHead(Pen& pen, const NoteBase& note, double now, double lastHit) const;

  void DrawHit(Pen& pen, const Hit& hit, double now) const;
  void DrawStars(Pen& pen, const Hit& hit, double now) const;
  void DrawWord(Pen& pen, const Hit& hit, double now) const;
  vec2 SizeOfWord(TimingResultType result) const;
  void DrawReady(Pen& pen, const ChartNote& note, double now, float alpha) const;  // marks the place of a first note

 private:
  Ref<Sprite> heads_[6], missed_[6], rings_[6], words_[timingResults], digits_[10];
  Ref<Sprite> trail_, pathEnd_, strip_, together_, disc_, ready_;
};
}  // namespace Live::InGame
