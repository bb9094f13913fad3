// How far from its time a note may be hit, for each difficulty.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class TimingWindows {
 public:
  TimingWindows() : TimingWindows(DifficultyType::Easy) {}
  explicit TimingWindows(DifficultyType difficulty);

  // Seconds late, below 0: early. None: too early to be hit; Miss: it is over.
  TimingResultType Judge(double late) const;

 private:
  int perfect_;  // frames on either side; the other windows are the same for all
};
}  // namespace Live::InGame
