// The chart of a song: its notes and the calls of the audience.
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

// The space of notes and touches: canvas units with the origin in the middle and y up. It has the same size on every
// screen.
struct PlayArea {
  static constexpr vec2 size{1280, 720};
  static constexpr vec2 At(vec2 share) { return (share - 0.5f) * size; }  // (0, 0) is the lower left corner
};

struct ChartNote {
  NotesType type = NotesType::Single;  // Single, Long, Trace or Rush
  double time = 0;                     // seconds in the song
  double duration = 0;                 // of a Long or a Trace
  vec2 position{0};
  std::vector<vec2> path;       // points of a Trace, in equal steps of time
  int taps = 1;                 // of a Rush
  double tapInterval = 0;       // seconds between two taps
  bool isFlick = false;         // a short straight Trace
  bool isDual = false;          // another note has the same time
  bool isStar = false;          // a note in an audience call, which fills the fever gauge faster
  bool isFeverTime = false;     // the dance goes with the notes here
  std::string eventKeyFrameID;  // the stage event that a Perfect triggers

  double EndTime() const { return time + duration; }
};

struct ChartCall {  // a call of the audience
  double time = 0;
  std::string cue;
  double endTime = 0;  // end of a call that repeats; 0 for a single one
};

struct ChartDance {  // a part begins or ends in which the dance goes with the notes
  double time = 0;
  bool isEnd = false;
};

// A point of a trace as editors keep it.
struct Trace {
  vec2 position{0};
  bool isTraceNote = false;  // false: it only bends the way
  float degree = 0;          // of the way to the next point, counter-clockwise from the right
};

struct Chart {
  std::string music;  // name of the cue without "dance_"
  DifficultyType difficulty = DifficultyType::NONE;
  float bpm = 120;
  std::vector<ChartNote> notes;  // sorted by time
  std::vector<ChartCall> calls;
  std::vector<ChartDance> dances;  // sorted by time, too

  static constexpr int maxRushCount = 9;
  static constexpr double longestFlick = 0.16;
  // A smooth curve through the points. With four or more points the first and the last one only shape the ends.
  static std::vector<vec2> BendPath(std::span<const vec2> points);
  // The same curve with `numPoint` pieces between two points. It needs four.
  static std::vector<vec2> Generate(std::span<const vec2> points, int numPoint);
  // For editors: traces through all points, and along the curve with notes at even distances.
  static std::vector<Trace> GenerateTrace(std::span<const vec2> points);
  static std::vector<Trace> GenerateRns(std::span<const vec2> points, int numPoint);
};
}  // namespace Live
