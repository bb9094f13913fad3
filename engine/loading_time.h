// Limits the time that a frame spends on what was loaded, to keep the frame rate steady.
#pragma once

namespace engine {
// All users together get a quarter of each frame, and each of them at least 1 ms.
//   for (LoadingTime time; !finished_.empty() && !time.IsOver();) AnswerNext();
class LoadingTime {
 public:
  LoadingTime();
  ~LoadingTime() { IsOver(); }
  LoadingTime(const LoadingTime&) = delete;
  bool IsOver();  // true when there is no time left for another step as long as the longest one so far

  // True until the first scene of the program is there: there is no picture to keep moving.
  static inline bool isUnlimited = false;

 private:
  double since_, own_ = 0, longest_ = 0;
};
}  // namespace engine
