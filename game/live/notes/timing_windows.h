// How far from its time a note may be hit, for each difficulty.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class TimingWindows {
 public:
  static constexpr double tooLate = 22.0 / NoteConst::frameRate;  // seconds: a note that was not hit by then is missed

  TimingWindows() : TimingWindows(DifficultyType::Easy) {}
  explicit TimingWindows(DifficultyType difficulty);

  // Seconds late, below 0: early. None: too early to be hit.
  TimingResultType Judge(double late) const;

 private:
  int perfect_;  // frames on either side; the other windows are the same for all
};
}  // namespace Live::InGame
