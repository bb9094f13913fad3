// What the listener hears now, in seconds of the sound card's own clock.
#pragma once

#include <array>
#include <cstddef>

namespace engine {
// A card tells its position in steps, late and unevenly, and its second is not quite ours. This clock learns from many
// such readings and runs evenly between them.
class HeardClock {
 public:
  // `heard` is what the card said at the steady moment `real`.
  void Learn(double real, double heard);
  // For moments that do not go back; nor does the answer. What was learned anew is caught up with at half or double
  // speed, so that nobody sees a jump.
  double At(double real);

 private:
  double Model(double real) const { return heard_ + (real - real_) * rate_; }
  void Lock(double real, double heard);
  double Jump(double error);

  // A line through the readings and how sure it is: of the place (seconds squared), of both, of the rate.
  double real_ = 0, heard_ = 0, rate_ = 1;
  double placeDoubt_ = 0, bothDoubt_ = 0, rateDoubt_ = 0;
  bool isLocked_ = false;

  std::array<double, 40> errors_{};  // of the last readings, about 0.4 s
  double scatter_ = 0.006;           // of good ones
  size_t errorCount_ = 0;

  double askedAt_ = 0, answered_ = 0;
  bool wasAsked_ = false;
};
}  // namespace engine
