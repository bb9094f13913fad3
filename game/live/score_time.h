// The clock of a live, in seconds of the song. It is sampled once a frame, and everything in the frame uses that time.
#pragma once

#include "engine/frame.h"
#include "game/framework/words.h"

namespace Live {
class ScoreTime {
 public:
  enum class TimeMode { None, Sound };  // None: the clock stands still; Sound: it follows the music

  // Samples the time of this frame. Returns false while the clock stands still, as before the first sound of the music.
  // In a pause nobody calls this function, so the clock stands still too.
  bool Update() {
    if (timeMode_ == TimeMode::None || Now.music == 0) return false;
    elapsedTime_ = Now.music;
    return true;
  }
  double ElapsedTime() const { return elapsedTime_; }

  void SetTimeMode(TimeMode mode) { timeMode_ = mode; }
  void ResetScoreTime(double time = 0) { elapsedTime_ = time; }

 private:
  TimeMode timeMode_ = TimeMode::Sound;
  double elapsedTime_ = 0;
};
}  // namespace Live
