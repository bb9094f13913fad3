// All data of a live: its chart and its staging.
#pragma once

#include <array>

#include "game/live/data/chart.h"
#include "game/live/data/stage_keys.h"

namespace Live {
struct Complex {
  static constexpr int missMotionNumber = 6;

  int danceId = 0;  // 0 for a live without a stage
  int attribute = 1;
  Chart chart;
  Staging song;
  Staging appeal;                              // its keys have times of the song
  std::array<Staging, missMotionNumber> miss;  // the times of a slip count from its start
  std::vector<StageEvent> lyrics;              // the words that a music video shows
};
}  // namespace Live
