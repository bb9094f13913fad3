// When frames are due. None is left out: who comes late makes several, each with its own moment.
#pragma once

namespace engine {
class Pace {
 public:
  static constexpr int kMost = 5;  // frames in a row; the world lets the rest of the time slip

  explicit Pace(double now) : last_(now) {}
  void Restart(double now) { last_ = now; }  // nothing is due for the time before
  int Due(double now, int rate) {
    const int due = int((now - last_) * rate + 1e-6);
    if (due <= kMost) return due;
    slipped_ += double(due - kMost) / rate;
    last_ += double(due - kMost) / rate;
    return kMost;
  }
  double Next(int rate) const { return last_ + 1.0 / rate; }
  double Take(int rate) { return last_ = Next(rate); }  // the moment of the frame that is made now
  double Slipped() const { return slipped_; }           // seconds in all

 private:
  double last_, slipped_ = 0;
};
}  // namespace engine
