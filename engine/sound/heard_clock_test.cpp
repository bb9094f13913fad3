#include "engine/sound/heard_clock.h"

#include <cmath>
#include <random>

#include <gtest/gtest.h>

using namespace engine;

namespace {
// A card that mixes 10 ms at a time and reports its position at irregular times.
class Card {
 public:
  double rate = 1, period = 0.01, latency = 0.03, noise = 0.002, jump = 0, mistake = 0;
  double Heard(double real) const { return real * rate + jump; }
  void Read(HeardClock& clock, double until) {
    while (real_ < until) {
      real_ += 0.005 + 0.01 * Random();
      const double mixed = std::floor((Heard(real_) + latency) / period) * period + period / 2;
      clock.Learn(real_, mixed - latency + mistake + noise * (2 * Random() - 1), real_ + 1);
    }
  }

 private:
  double Random() { return std::uniform_real_distribution<double>()(random_); }
  std::mt19937 random_{7};
  double real_ = 0;
};

// The share of frames in which the error of the clock is more than a millisecond.
double ShareOff(Card& card, HeardClock& clock, double from, double to) {
  int off = 0, all = 0;
  double before = clock.At(from);
  for (double real = from; real < to; real += 1 / 60.0) {
    card.Read(clock, real);
    const double now = clock.At(real);
    EXPECT_GE(now, before) << "at " << real;
    before = now;
    ++all;
    off += std::fabs(now - card.Heard(real)) > 0.001;
  }
  return double(off) / all;
}

TEST(HeardClock, StaysWithinAMillisecondOfUnevenCards) {
  const struct {
    const char* name;
    double rate, period, noise;
  } cards[] = {{"good", 1.00002, 0.01, 0.001},
               {"fast", 1.0003, 0.01, 0.004},
               {"slow", 0.9997, 0.01, 0.004},
               {"coarse", 1.00005, 0.02, 0.002},
               {"noisy", 1, 0.01, 0.01}};
  for (const auto& [name, rate, period, noise] : cards) {
    Card card;
    card.rate = rate, card.period = period, card.noise = noise;
    HeardClock clock;
    card.Read(clock, 5);  // while the game shows logos and the title
    EXPECT_LE(ShareOff(card, clock, 5, 600), 0.001) << name;
  }
}

// The sound server of a busy machine. Its estimate of the latency is wrong by the same few milliseconds until it
// measures again.
TEST(HeardClock, DoesNotFollowTheGuessesOfASoundServer) {
  Card card;
  HeardClock clock;
  std::mt19937 random(3);
  std::normal_distribution<double> guess(0, 0.0025);
  double worst = 0;
  for (double real = 0; real < 300; real += 1 / 60.0) {
    if (std::fmod(real, 1.5) < 1 / 60.0) card.mistake = guess(random);
    card.Read(clock, real);
    const double off = std::fabs(clock.At(real) - card.Heard(real));
    if (real > 30) worst = std::max(worst, off);
  }
  EXPECT_LT(worst, 0.002);
}

TEST(HeardClock, TakesNoWrongGuessForAJump) {
  Card card;
  HeardClock clock;
  card.Read(clock, 30);
  card.mistake = -0.01;
  card.Read(clock, 32.5);
  EXPECT_NEAR(clock.At(32.5), card.Heard(32.5), 0.001);
}

TEST(HeardClock, CatchesUpEvenlyWhenTheCardHasJumped) {
  for (const double jump : {-0.25, 0.25}) {
    Card card;
    HeardClock clock;
    card.Read(clock, 20);
    clock.At(20);
    card.jump = jump;
    double before = clock.At(20);
    for (double real = 20; real < 21.5; real += 1 / 60.0) {
      card.Read(clock, real);
      const double passed = clock.At(real) - before;
      before += passed;
      EXPECT_LE(passed, 2.01 / 60) << "at " << real;
      EXPECT_GE(passed, real > 20 ? 0.49 / 60 : 0) << "at " << real;
    }
    EXPECT_NEAR(before, card.Heard(21.5 - 1 / 60.0), 0.02) << jump;
    EXPECT_EQ(ShareOff(card, clock, 24, 60), 0) << jump;
  }
}

// Sound servers suspend a card when another program wants it.
TEST(HeardClock, StandsStillWhileTheCardDoes) {
  HeardClock clock;
  for (double real = 0; real < 40; real += 0.01) {
    const double heard = real < 20 ? real : std::max(20.0, real - 5);
    clock.Learn(real, heard, heard + 0.03);
    EXPECT_NEAR(clock.At(real), heard, real < 20 || real > 26 ? 0.002 : 0.04) << "at " << real;
  }
}
}  // namespace
