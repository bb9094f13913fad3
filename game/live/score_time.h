// The clock of a live: seconds in the song. It is read once a frame, and everything in that frame happens at its time.
#pragma once

#include "game/framework/words.h"

namespace Live {
class ScoreTime {
 public:
  enum class TimeMode { None, Sound, RealTime };  // Sound: the music leads. RealTime: it runs by itself, from 0

  // Takes the time of this frame. False: it stands still, as before the first sound of the music. In a pause nobody
  // calls this, and it stands still too.
  bool Update();
  double ElapsedTime() const { return elapsedTime_; }
  double PreTime() const { return preTime_; }  // of the frame before

  void SetTimeMode(TimeMode mode);
  bool IsTimeMode(TimeMode mode) const { return timeMode_ == mode; }
  void ResetScoreTime(double time = 0);  // the song begins there

 private:
  TimeMode timeMode_ = TimeMode::Sound;
  double elapsedTime_ = 0, preTime_ = 0, startTime_ = 0;
  int steps_ = 0;  // since the start
};
}  // namespace Live
