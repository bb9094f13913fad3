// The judgement windows: how far from its time a note may be hit, for each difficulty.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class TimingWindows {
 public:
  static constexpr double tooLate = 22.0 / NoteConst::frameRate;  // seconds after which a note is missed

  TimingWindows() : TimingWindows(DifficultyType::Easy) {}
  explicit TimingWindows(DifficultyType difficulty);

  // `late` is in seconds, and negative for an early touch. None means that the note cannot be hit yet.
  TimingResultType Judge(double late) const;

 private:
  int perfect_;  // frames on either side; the other windows do not depend on the difficulty
};
}  // namespace Live::InGame
