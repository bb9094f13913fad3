#include "game/live/notes/timing_windows.h"

#include <cmath>

namespace Live::InGame {
TimingWindows::TimingWindows(DifficultyType difficulty)
    : perfect_(difficulty == DifficultyType::Hard || difficulty == DifficultyType::Expert ? 3 : 5) {}

TimingResultType TimingWindows::Judge(double late) const {
  using enum TimingResultType;
  const int frames = int(std::lround(late * NoteConst::frameRate)), off = std::abs(frames);
  if (off <= perfect_) return Perfect;
  if (off <= 11) return Great;
  if (off <= 16) return Good;
  if (frames > 0) return off <= 21 ? Bad : Miss;
  return off <= 40 ? Bad : None;
}
}  // namespace Live::InGame
