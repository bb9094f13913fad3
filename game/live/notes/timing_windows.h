// The judgement windows: how far from its time a note may be hit, for each difficulty.
#pragma once

#include <array>

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class TimingWindows {
 public:
  TimingWindows() : TimingWindows(DifficultyType::Easy) {}
  explicit TimingWindows(DifficultyType difficulty);

  // `late` is in seconds, and negative for an early touch. None means that the note cannot be hit yet.
  TimingResultType Judge(double late) const;
  double TooLate() const;  // seconds after which a note is missed
  // Makes one window wider or narrower. 0 to 3 are Bad, Good, Great and Perfect before the time of a note; behind it
  // the same follow from Perfect to Bad.
  void SetupTimingData(int changeIndex, int newFrame);

 private:
  std::array<int, 8> frames_;  // the widths
};
}  // namespace Live::InGame
