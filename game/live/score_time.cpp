#include "game/live/score_time.h"

#include "engine/frame.h"

namespace Live {
bool ScoreTime::Update() {
  if (timeMode_ == TimeMode::None || (timeMode_ == TimeMode::Sound && Now.music == 0)) return false;
  preTime_ = elapsedTime_;
  elapsedTime_ = timeMode_ == TimeMode::Sound ? Now.music : startTime_ + double(++steps_) / Now.rate;
  return true;
}

void ScoreTime::SetTimeMode(TimeMode mode) { timeMode_ = mode; }

void ScoreTime::ResetScoreTime(double time) {
  elapsedTime_ = preTime_ = startTime_ = time;
  steps_ = 0;
}
}  // namespace Live
