#include "engine/sound/heard_clock.h"

#include <algorithm>
#include <cmath>

namespace engine {
// With readings that are 6 ms off and come every 10 ms, the line follows the card with a time constant of 12 s.
constexpr double readingDoubt = 0.006 * 0.006;
constexpr double rateDoubtAtFirst = 3e-4 * 3e-4;
constexpr double rateWander = 1.7e-11;  // a second
constexpr double worstError = 0.012;    // of the median: then the card has jumped

void HeardClock::Lock(double real, double heard) {
  real_ = real;
  heard_ = heard;
  placeDoubt_ = readingDoubt;
  bothDoubt_ = 0;
  rateDoubt_ = rateDoubtAtFirst;
  errorCount_ = 0;
  isLocked_ = true;
}

bool HeardClock::IsOff(double error) {
  errors_[errorCount_++ % errors_.size()] = error;
  if (errorCount_ < errors_.size()) return false;
  std::array<double, 40> sorted = errors_;
  std::nth_element(sorted.begin(), sorted.begin() + 20, sorted.end());
  return std::fabs(sorted[20]) > worstError;
}

void HeardClock::Learn(double real, double heard) {
  if (!isLocked_) return Lock(real, heard);
  const double passed = real - real_;
  if (passed <= 0) return;
  double error = heard - Model(real);
  if (IsOff(error)) return Lock(real, heard);
  // One late answer of the system must not pull the line.
  error = std::clamp(error, -2 * worstError, 2 * worstError);

  heard_ = Model(real);
  real_ = real;
  placeDoubt_ += passed * (2 * bothDoubt_ + passed * rateDoubt_);
  bothDoubt_ += passed * rateDoubt_;
  rateDoubt_ += passed * rateWander;
  const double placeShare = placeDoubt_ / (placeDoubt_ + readingDoubt);
  const double rateShare = bothDoubt_ / (placeDoubt_ + readingDoubt);
  heard_ += placeShare * error;
  rate_ += rateShare * error;
  rateDoubt_ -= rateShare * bothDoubt_;
  bothDoubt_ -= placeShare * bothDoubt_;
  placeDoubt_ -= placeShare * placeDoubt_;
}

double HeardClock::At(double real) {
  if (!isLocked_) return 0;
  const double passed = real - askedAt_;
  if (!wasAsked_) answered_ = Model(real);
  else if (passed <= 0) return answered_;
  else answered_ = std::clamp(Model(real), answered_ + passed / 2, answered_ + passed * 2);
  wasAsked_ = true;
  askedAt_ = real;
  return answered_;
}
}  // namespace engine
