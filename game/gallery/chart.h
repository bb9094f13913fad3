// The notes of a song, where they lie, and how far each has been played.
#pragma once

#include "engine/engine.h"

namespace Gallery {
using namespace engine;

enum class Judgement { Perfect, Great, Good, Bad, Miss };
NAMES(Judgement, Perfect, Great, Good, Bad, Miss)

struct Note {
  enum Kind { Tap, Flick, Hold, Trace, Rapid };
  enum State { Coming, Held, Done, Missed };
  static constexpr int itself = -1;  // in place of a finger

  Kind kind = Tap;
  bool isLeft = true;        // the hand that it is meant for
  double time = 0, end = 0;  // seconds in the song
  vec2 place{0};             // from the middle of the field, y up
  std::vector<vec2> path;    // of a flick and a trace, in equal steps of time
  int taps = 1;              // of a rapid one

  State state = Coming;
  int finger = itself;  // that holds it
  int left = 0;         // taps
  double since = 0;     // of the last tap, or of its end

  bool IsLong() const { return kind == Hold || kind == Trace; }
  float ShareAt(double now) const { return end > time ? Clamp01(float((now - time) / (end - time))) : 0; }
  vec2 PlaceAt(double now) const;  // of what moves along a trace
};

struct Chart {
  float beat = 0.5f;        // seconds
  std::vector<Note> notes;  // the earliest first
};
Chart ReadChart(const std::string& path);  // of a text in content/
}  // namespace Gallery
