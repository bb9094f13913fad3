// The clock of a live, in seconds of the song. It is sampled once a frame, and everything in the frame uses that time.
#pragma once

#include "engine/frame.h"
#include "game/framework/words.h"

namespace Live {
class ScoreTime {
 public:
  // None: the clock stands still. Sound: it follows the music. RealTime: it goes on without music.
  enum class TimeMode { None, Sound, RealTime };

  // Samples the time of this frame. Returns false while the clock stands still, as before the first sound of the music.
  // In a pause nobody calls this function, so the clock stands still too. Real time then jumps on.
  bool Update() {
    if (timeMode_ == TimeMode::None || (timeMode_ == TimeMode::Sound && Now.music == 0)) return false;
    elapsedTime_ = timeMode_ == TimeMode::Sound ? Now.music : startTime_ + Now.time;
    return true;
  }
  double ElapsedTime() const { return elapsedTime_; }

  void SetTimeMode(TimeMode mode) {
    timeMode_ = mode;
    ResetScoreTime(elapsedTime_);
  }
  void ResetScoreTime(double time = 0) {
    elapsedTime_ = time;
    startTime_ = time - Now.time;
  }

 private:
  TimeMode timeMode_ = TimeMode::Sound;
  double elapsedTime_ = 0, startTime_ = 0;
};
}  // namespace Live
