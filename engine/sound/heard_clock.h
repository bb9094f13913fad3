// Estimates which sample the player hears at a given time.
#pragma once

#include <vector>

namespace engine {
// Sound cards report their position in steps, with varying delays, and their clocks drift. A busy sound server can be
// wrong by the same 10 ms for several seconds. This clock fits a line through many readings, and therefore runs evenly.
class HeardClock {
 public:
  // Adds a reading: the card's position `heard`, in seconds, at the time `real` of the steady clock. Its sound is mixed
  // up to `mixed`. The clock does not go farther, so it stands still when the card stops.
  void Learn(double real, double heard, double mixed);
  // The estimated position. `real` must not decrease, and neither does the result. After a correction the clock runs at
  // half or double speed until it is right again, so that animations do not jump.
  double At(double real);

 private:
  // The average of all readings in a quarter of a second.
  struct ClockReading {
    double real, ahead;  // time on the steady clock, and the card's lead over it
  };
  double Ahead(double real) const { return ahead_ + (real - real_) * drift_; }
  double Error(const ClockReading& reading) const { return reading.ahead - Ahead(reading.real); }
  void ForgetBeforeJump();
  void DrawLine();

  ClockReading sum_{};  // of the readings since the last one that was kept
  int count_ = 0;
  double begin_ = 0, keptAt_ = 0;
  std::vector<ClockReading> readings_;
  double real_ = 0, ahead_ = 0, drift_ = 0;  // the fitted line
  double scatter_ = 0;                       // the deviation of good readings from the line
  std::vector<double> errors_;

  double readAt_ = 0, mixed_ = 0;  // of the last reading
  double askedAt_ = 0, answered_ = 0;
  bool wasAsked_ = false;
};
}  // namespace engine
