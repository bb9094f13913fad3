// What notes, hits and judgements look like.
#pragma once

#include "game/gallery/chart.h"
#include "game/live/notes/picture/pen.h"

namespace Gallery {
using Live::Pen;
struct Hit {
  vec2 place{0};
  Judgement how = Judgement::Miss;
  double since = -1e9;
  bool hasWord = true;
};

class NotePictures {
 public:
  static constexpr double kApproach = 1.5;          // seconds from when a note is seen to its moment
  static constexpr float kRim = 46.8f;              // of a head: its radius in units
  static constexpr double kMissed = 0.3;            // seconds in which a missed note is gone
  static float RingRadius(double secondsToMoment);  // it meets the rim at the very moment

  void Find();
  // Notes: those that can be seen, the earliest first.
  void Draw(Shape& shape, std::span<const Note> notes, std::span<const Hit> hits, double now, float beat) const;

 private:
  void DrawPath(Pen& pen, const Note& note, double now) const;
  void DrawRing(Pen& pen, const Note& note, double now) const;
  void DrawHead(Pen& pen, const Note& note, double now, float beat) const;
  void DrawHit(Pen& pen, const Hit& hit, double now) const;
  void DrawWord(Pen& pen, const Hit& hit, double now) const;

  Ref<Sprite> heads_[5], rings_[5], hits_[3], words_[5], digits_[10];
  Ref<Sprite> trail_, pathEnd_, strip_, together_;
};
}  // namespace Gallery
