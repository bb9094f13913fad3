// How this program plays songs. It fills this in once, before the game begins. A player who has just opened the game
// leaves everything as it is here.
#pragma once

#include <string>

namespace Live {
struct LiveRun {
  std::string song;           // played at once and without energy; empty: the player chooses one
  bool isAutomatic = false;   // all notes are hit
  bool isUnattended = false;  // the program ends with the song, and nothing asks the player
  bool isRepeatable = false;  // skills have the same luck each time
  bool isReported = false;    // the outcome of each note is part of the program's report
};
inline LiveRun liveRun;
}  // namespace Live
