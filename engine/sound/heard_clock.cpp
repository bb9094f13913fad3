#include "engine/sound/heard_clock.h"

#include <algorithm>
#include <cmath>

namespace engine {
// In seconds. A sound server needs some time to find the position of its card, so the first guesses are soon forgotten.
constexpr double kLookEvery = 0.25, kMemory = 100, kFirstGuesses = 10;
constexpr double kLeastScatter = 0.0005;
constexpr double kNoError = 0.05;  // too much for a wrong reading
// The expected drift between a card and the steady clock. Servers without a clock of their own round their blocks.
constexpr double kUsualDrift = 5e-4;

void HeardClock::Learn(double real, double heard, double mixed) {
  readAt_ = real;
  mixed_ = mixed;
  if (!looks_.empty() && real + Ahead(real) > mixed + kNoError) {  // the card has stopped
    looks_.clear();
    sum_ = {};
    count_ = 0;
  }
  sum_ = {sum_.real + real, sum_.ahead + heard - real};
  ++count_;
  if (looks_.empty()) begin_ = real;
  else if (real < lookedAt_ + kLookEvery) return;
  lookedAt_ = real;
  const double settled = begin_ + kFirstGuesses;
  const double oldest = real > settled + 2 ? std::max(settled, real - kMemory) : begin_;
  std::erase_if(looks_, [=](const Look& look) { return look.real < oldest; });
  looks_.push_back({sum_.real / count_, sum_.ahead / count_});
  sum_ = {};
  count_ = 0;
  ForgetBeforeJump();
  DrawLine();
}

// After a buffer underrun, the card's position jumps and stays wrong, while wrong guesses of a server pass. Therefore
// errors in the same direction are believed sooner the larger they are: 10 ms on a good card after 3 s, 50 ms within a
// second, and later if the server is unreliable.
void HeardClock::ForgetBeforeJump() {
  const double side = Error(looks_.back()) < 0 ? -1 : 1;
  double strain = 0;
  size_t first = looks_.size();
  for (; first > 0; --first) {
    const double error = Error(looks_[first - 1]) * side;
    if (error < 2 * scatter_) break;
    strain += error * kLookEvery;
  }
  if (strain <= 60 * scatter_) return;
  looks_.erase(looks_.begin(), looks_.begin() + long(first));
  real_ = looks_.back().real;
  ahead_ = looks_.back().ahead;
  drift_ = 0;
}

// Fits a line through the readings. The farther a reading was from the last line, the lower is its weight.
void HeardClock::DrawLine() {
  errors_.clear();
  for (const Look& look : looks_) errors_.push_back(std::fabs(Error(look)));
  const auto middle = errors_.begin() + long(errors_.size() / 2);
  std::nth_element(errors_.begin(), middle, errors_.end());
  scatter_ = std::max(kLeastScatter, 1.5 * *middle);

  // With few readings, the expected drift counts more than the measured one. Four readings in a row have similar errors
  // and count as one.
  const double doubt = scatter_ / kUsualDrift, now = looks_.back().real;
  double all = 0, times = 0, squares = 4 * doubt * doubt, places = 0, products = 0;
  for (const Look& look : looks_) {
    const double error = Error(look) / scatter_, weight = 1 / (1 + error * error), time = look.real - now;
    all += weight;
    times += weight * time;
    squares += weight * time * time;
    places += weight * look.ahead;
    products += weight * time * look.ahead;
  }
  drift_ = (all * products - times * places) / (all * squares - times * times);
  ahead_ = (places - drift_ * times) / all;
  real_ = now;
}

double HeardClock::At(double real) {
  if (looks_.empty()) return 0;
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
