// The notes of a song, ready to be played.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "game/data/config/game_enums.h"
#include "game/framework/words.h"

namespace Live {
enum class NotesType { None = 100, Single, Flick, Long, Trace, Rush, Interlude, InterludeSound };
NAMES(NotesType, None, Single, Flick, Long, Trace, Rush, Interlude, InterludeSound)

// Where notes lie and fingers are measured: units of the canvas, seen from the middle, y up. It is as large on every
// screen.
struct PlayArea {
  static constexpr vec2 size{1280, 720};
  static constexpr vec2 At(vec2 share) { return (share - 0.5f) * size; }  // (0, 0) is the lower left corner
};

struct ChartNote {
  NotesType type = NotesType::Single;  // Single, Long, Trace or Rush
  double time = 0;                     // seconds in the song
  double duration = 0;                 // of a Long and a Trace
  vec2 position{0};
  std::vector<vec2> path;       // of a Trace: where it leads, in equal steps of time
  int taps = 1;                 // of a Rush
  double tapInterval = 0;       // seconds between them
  bool isFlick = false;         // a straight Trace that is over at once
  bool isDual = false;          // to be hit together with another one
  bool isStar = false;          // in a part where the crowd calls: it fills the fever gauge faster
  std::string eventKeyFrameID;  // the stage event that a Perfect fires

  double EndTime() const { return time + duration; }
};

struct ChartCall {  // of the crowd
  double time = 0;
  std::string cue;
  double endTime = 0;  // when one that is repeated ends; 0: each ends by itself
};

struct Chart {
  std::string music;  // its cue without "dance_"
  DifficultyType difficulty = DifficultyType::NONE;
  float bpm = 120;
  std::vector<ChartNote> notes;  // the earliest first
  std::vector<ChartCall> calls;

  static constexpr int maxRushCount = 9;
  static constexpr double longestFlick = 0.16;
  // A soft curve through the points; with four and more the outer ones only shape its ends. Two make a straight line.
  static std::vector<vec2> BendPath(std::span<const vec2> points);
};
}  // namespace Live
