// For benchmarks: the time that processors have worked, which other programs do not make longer. In milliseconds.
#pragma once

#include <ctime>

namespace engine {
inline double Milliseconds(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
}
inline double ThreadTime() { return Milliseconds(CLOCK_THREAD_CPUTIME_ID); }    // of this thread
inline double ProgramTime() { return Milliseconds(CLOCK_PROCESS_CPUTIME_ID); }  // of all threads together
}  // namespace engine
