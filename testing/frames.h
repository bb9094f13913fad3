// Frames on a virtual clock, which runs as fast as the machine makes them.
#pragma once

#include <chrono>
#include <optional>
#include <thread>

#include "engine/job.h"
#include "engine/world.h"

namespace engine {
// The frames per second of a test. Later tests of the process have the usual ones again.
class FrameRate {
 public:
  explicit FrameRate(int rate) { scene_->SetFrameRate(rate); }
  ~FrameRate() { scene_->SetFrameRate(30); }

 private:
  Ref<Scene> scene_ = Scene::Active();
};

inline void StepFrames(int count) {
  while (count-- > 0) World::Step();
}
inline void StepSeconds(double seconds) {
  for (const double end = Now.time + seconds; Now.time < end - 1e-6;) World::Step();
}
// Makes frames until the condition holds. False: it did not hold for five minutes. With `frozen`, Now.real stays at
// that value, so that no request times out.
template <class Condition> bool StepUntil(Condition holds, std::optional<double> frozen = {}) {
  using Clock = std::chrono::steady_clock;
  for (const auto end = Clock::now() + std::chrono::minutes(5); Clock::now() < end;) {
    if (holds()) return true;
    World::Step(frozen.value_or(Now.real + Now.delta), false);
    if (IsWorkUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}
}  // namespace engine
