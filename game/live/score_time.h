// The clock of a live, in seconds of the song. It is sampled once a frame, and everything in the frame uses that time.
#pragma once

#include "game/framework/words.h"

namespace Live {
class ScoreTime {
 public:
  enum class TimeMode { None, Sound, RealTime };  // Sound follows the music; RealTime counts frames from 0

  // Samples the time of this frame. Returns false while the clock stands still, as before the first sound of the music.
  // In a pause nobody calls this function, so the clock stands still too.
  bool Update();
  double ElapsedTime() const { return elapsedTime_; }
  double PreTime() const { return preTime_; }  // the time of the previous frame

  void SetTimeMode(TimeMode mode);
  bool IsTimeMode(TimeMode mode) const { return timeMode_ == mode; }
  void ResetScoreTime(double time = 0);  // sets the clock to this time

 private:
  TimeMode timeMode_ = TimeMode::Sound;
  double elapsedTime_ = 0, preTime_ = 0, startTime_ = 0;
  int steps_ = 0;  // frames since the reset
};
}  // namespace Live
