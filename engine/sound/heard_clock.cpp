#include "engine/sound/heard_clock.h"

#include <algorithm>
#include <cmath>

namespace engine {
// In seconds. A sound server needs some time to find the position of its card, so the first guesses are soon forgotten.
constexpr double kReadingEvery = 0.25, kMemory = 100, kFirstGuesses = 10;
constexpr double kLeastScatter = 0.0005;
constexpr double kNoError = 0.05;  // too much for a wrong reading
// The expected drift between a card and the steady clock. Servers without a clock of their own round their blocks.
constexpr double kUsualDrift = 5e-4;

void HeardClock::Learn(double real, double heard, double mixed) {
  readAt_ = real;
  mixed_ = mixed;
  if (!readings_.empty() && real + Ahead(real) > mixed + kNoError) {  // the card has stopped
    readings_.clear();
    sum_ = {};
    count_ = 0;
  }
  sum_ = {sum_.real + real, sum_.ahead + heard - real};
  ++count_;
  if (readings_.empty()) begin_ = real;
  else if (real < keptAt_ + kReadingEvery) return;
  keptAt_ = real;
  const double settled = begin_ + kFirstGuesses;
  const double oldest = real > settled + 2 ? std::max(settled, real - kMemory) : begin_;
  std::erase_if(readings_, [=](const ClockReading& reading) { return reading.real < oldest; });
  readings_.push_back({sum_.real / count_, sum_.ahead / count_});
  sum_ = {};
  count_ = 0;
  ForgetBeforeJump();
  DrawLine();
}

// After a buffer underrun, the card's position jumps and stays wrong, while wrong guesses of a server pass. Therefore
// errors in the same direction are believed sooner the larger they are: 10 ms on a good card after 3 s, 50 ms within a
// second, and later if the server is unreliable.
void HeardClock::ForgetBeforeJump() {
  const double side = Error(readings_.back()) < 0 ? -1 : 1;
  double strain = 0;
  size_t first = readings_.size();
  for (; first > 0; --first) {
    const double error = Error(readings_[first - 1]) * side;
    if (error < 2 * scatter_) break;
    strain += error * kReadingEvery;
  }
  if (strain <= 60 * scatter_) return;
  readings_.erase(readings_.begin(), readings_.begin() + long(first));
  real_ = readings_.back().real;
  ahead_ = readings_.back().ahead;
  drift_ = 0;
}

// Fits a line through the readings. The farther a reading was from the last line, the lower is its weight.
void HeardClock::DrawLine() {
  errors_.clear();
  for (const ClockReading& reading : readings_) errors_.push_back(std::fabs(Error(reading)));
  const auto middle = errors_.begin() + long(errors_.size() / 2);
  std::nth_element(errors_.begin(), middle, errors_.end());
  scatter_ = std::max(kLeastScatter, 1.5 * *middle);

  // With few readings, the expected drift counts more than the measured one. Four readings in a row have similar errors
  // and count as one.
  const double doubt = scatter_ / kUsualDrift, now = readings_.back().real;
  double all = 0, times = 0, squares = 4 * doubt * doubt, places = 0, products = 0;
  for (const ClockReading& reading : readings_) {
    const double error = Error(reading) / scatter_, weight = 1 / (1 + error * error), time = reading.real - now;
    all += weight;
    times += weight * time;
    squares += weight * time * time;
    places += weight * reading.ahead;
    products += weight * time * reading.ahead;
  }
  drift_ = (all * products - times * places) / (all * squares - times * times);
  ahead_ = (places - drift_ * times) / all;
  real_ = now;
}

double HeardClock::At(double real) {
  if (readings_.empty()) return 0;
  const double passed = real - askedAt_, heard = real + Ahead(real), mixed = mixed_ + real - readAt_;
  if (!wasAsked_) answered_ = heard;
  else if (passed <= 0) return answered_;
  else
    answered_ = std::max(answered_, std::min(mixed, std::clamp(heard, answered_ + passed / 2, answered_ + passed * 2)));
  wasAsked_ = true;
  askedAt_ = real;
  return answered_;
}
}  // namespace engine
