// All that a live plays: its notes, and what happens on the stage meanwhile.
#pragma once

#include <array>

#include "game/live/data/chart.h"
#include "game/live/data/stage_keys.h"

namespace Live {
struct Complex {
  static constexpr int missMotionNumber = 6;

  int danceId = 0;  // 0: nobody dances
  Chart chart;
  Staging song;
  Staging appeal;                              // in seconds of the song, too
  std::array<Staging, missMotionNumber> miss;  // slips, each from its own beginning
  std::vector<StageEvent> lyrics;              // of a music video
};
}  // namespace Live
