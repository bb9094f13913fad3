// Decides when frames are due. Frames are never skipped: after a delay, several are made in a row, each with its own
// time.
#pragma once

namespace engine {
class Pace {
 public:
  static constexpr int kMost = 5;  // frames in a row; the time of all further ones is lost

  explicit Pace(double now) : last_(now) {}
  void Restart(double now) { last_ = now; }  // after a pause, for which no frames are due
  // One frame that is called for need not wait for its time. The next one does, so there are never more of them.
  int Due(double now, int rate, bool isCalled = false) {
    int due = int((now - last_) * rate + 1e-6);
    if (due > kMost) {
      slipped_ += double(due - kMost) / rate;
      last_ += double(due - kMost) / rate;
      due = kMost;
    }
    return due + (isCalled && last_ <= now);
  }
  double Last() const { return last_; }  // its time
  double Next(int rate) const { return last_ + 1.0 / rate; }
  double Take(int rate) { return last_ = Next(rate); }  // the time of the next frame, which counts as made
  double Slipped() const { return slipped_; }           // the total lost time in seconds

 private:
  double last_, slipped_ = 0;
};
}  // namespace engine
