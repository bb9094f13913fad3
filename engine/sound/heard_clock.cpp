#include "engine/sound/heard_clock.h"

#include <algorithm>
#include <cmath>

namespace engine {
// With readings that are 6 ms off and come every 10 ms, the line follows the card with a time constant of 12 s. It is
// faster with better ones.
constexpr double leastScatter = 0.001, mostScatter = 0.006;
constexpr double rateDoubtAtFirst = 3e-4 * 3e-4;
constexpr double rateWander = 1.7e-11;  // a second
constexpr double worstError = 0.012;

void HeardClock::Lock(double real, double heard) {
  real_ = real;
  heard_ = heard;
  placeDoubt_ = scatter_ * scatter_;
  bothDoubt_ = 0;
  rateDoubt_ = rateDoubtAtFirst;
  errorCount_ = 0;
  isLocked_ = true;
}

// How far the card has jumped: the middle of the last errors, when they agree on more than they scatter.
double HeardClock::Jump(double error) {
  errors_[errorCount_++ % errors_.size()] = error;
  if (errorCount_ < errors_.size()) return 0;
  std::array<double, 40> sorted = errors_;
  std::sort(sorted.begin(), sorted.end());
  const double half = sorted[30] - sorted[10];  // of them lie within this
  scatter_ = std::clamp(half * 0.74, leastScatter, mostScatter);
  const double allowed = std::min(0.002 + 0.6 * half, worstError);
  return std::fabs(sorted[20]) > allowed ? sorted[20] : 0;
}

void HeardClock::Learn(double real, double heard) {
  if (!isLocked_) return Lock(real, heard);
  const double passed = real - real_;
  if (passed <= 0) return;
  double error = heard - Model(real);
  if (const double jump = Jump(error)) {
    if (std::fabs(jump) > worstError) rate_ = 1;  // what was learned from such errors is no rate
    return Lock(real, Model(real) + jump);
  }
  // One late answer of the system must not pull the line.
  error = std::clamp(error, -4 * scatter_, 4 * scatter_);

  heard_ = Model(real);
  real_ = real;
  placeDoubt_ += passed * (2 * bothDoubt_ + passed * rateDoubt_);
  bothDoubt_ += passed * rateDoubt_;
  rateDoubt_ += passed * rateWander;
  const double allDoubt = placeDoubt_ + scatter_ * scatter_;
  const double placeShare = placeDoubt_ / allDoubt, rateShare = bothDoubt_ / allDoubt;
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
