#include "engine/loading_time.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "engine/developer.h"
#include "engine/frame.h"

namespace engine {
static int64_t spentIn = -1;  // the frame to which `spent` belongs
static double spent = 0;      // seconds that all users have used
LoadingTime::LoadingTime() : since_(SteadyTime()) {
  if (std::exchange(spentIn, Now.frame) != Now.frame) spent = 0;
}
bool LoadingTime::IsOver() {
  if (isUnlimited) return false;
  const double now = SteadyTime(), work = now - std::exchange(since_, now);
  spent += work;
  own_ += work;
  longest_ = std::max(longest_, work);
  return spent + longest_ > Now.delta / 4 && own_ + longest_ > 0.001;
}
}  // namespace engine
