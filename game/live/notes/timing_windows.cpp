#include "game/live/notes/timing_windows.h"

#include <cmath>
#include <numeric>

namespace Live::InGame {
TimingWindows::TimingWindows(DifficultyType difficulty) {
  const bool isNarrow = difficulty == DifficultyType::Hard || difficulty == DifficultyType::Expert;
  const int perfect = isNarrow ? 3 : 5, great = 11 - perfect;
  frames_ = {24, 5, great, perfect, perfect, great, 5, 5};
}

void TimingWindows::SetupTimingData(int changeIndex, int newFrame) {
  if (size_t(changeIndex) < frames_.size()) frames_[size_t(changeIndex)] = newFrame;
}
double TimingWindows::TooLate() const {
  return (std::accumulate(frames_.begin() + 4, frames_.end(), 0) + 1) / double(NoteConst::frameRate);
}

TimingResultType TimingWindows::Judge(double late) const {
  const int frames = int(std::lround(late * NoteConst::frameRate));
  const bool isLate = frames > 0;
  int off = std::abs(frames);
  for (size_t i = 0; i < 4; ++i) {
    off -= frames_[isLate ? 4 + i : 3 - i];
    if (off <= 0) return TimingResultType(int(TimingResultType::Perfect) - int(i));
  }
  return isLate ? TimingResultType::Miss : TimingResultType::None;
}
}  // namespace Live::InGame
