// What the listener hears now, in seconds of the sound card's own clock.
#pragma once

#include <vector>

namespace engine {
// A card tells its position in steps, late and unevenly, and its second is not quite ours. A busy sound server guesses,
// and may be wrong by the same ten milliseconds for seconds. This clock learns from many readings and runs evenly
// between them.
class HeardClock {
 public:
  // `heard` is what the card said at the steady moment `real`.
  void Learn(double real, double heard);
  // For moments that do not go back; nor does the answer. What was learned anew is caught up with at half or double
  // speed, so that nobody sees a jump.
  double At(double real);

 private:
  // What the readings of a quarter of a second say on average.
  struct Look {
    double real, ahead;  // of the steady clock
  };
  double Ahead(double real) const { return ahead_ + (real - real_) * drift_; }
  double Error(const Look& look) const { return look.ahead - Ahead(look.real); }
  void ForgetBeforeJump();
  void DrawLine();

  Look sum_{};  // of the readings since the last look
  int count_ = 0;
  double begin_ = 0, lookedAt_ = 0;
  std::vector<Look> looks_;
  double real_ = 0, ahead_ = 0, drift_ = 0;  // the line through them
  double scatter_ = 0;                       // of the good ones round it
  std::vector<double> errors_;

  double askedAt_ = 0, answered_ = 0;
  bool wasAsked_ = false;
};
}  // namespace engine
