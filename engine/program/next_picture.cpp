#include "engine/program/next_picture.h"

#include <algorithm>
#include <cmath>

#include "engine/core/at_work.h"
#include "engine/developer.h"
#include "engine/frame.h"
#include "engine/loading_time.h"
#include "engine/maths.h"
#include "engine/platform/system.h"
#include "engine/render/still_picture.h"

namespace engine::NextPicture {
static int64_t drawnIn = 0;
static double work = 0;  // seconds that the last picture took

static bool IsAtRest() {
  constexpr double rest = 5;  // seconds
  return !LoadingTime::isUnlimited && !IsWatched() && SteadyTime() > System().lastInput + rest;
}

// How many frames after the last picture the next one is due. Every frame is shown to somebody who plays or watches. If
// nobody has touched anything for a while, pictures take a small share of the processor's time, which is enough for all
// of them if there is a graphics processor. Without one, there are at most 30 a second, and half of that share has to
// do as long as it is enough for ten.
static int FramesToNext() {
  constexpr int whileLoading = 12;  // a login may take longer, and shows that it does
  if (LoadingTime::isUnlimited) return whileLoading;
  if (!IsAtRest()) return 1;
  const auto framesAt = [](double share) { return int(std::ceil(work / share * Now.rate)); };
  const bool hasProcessor = !StillPicture::drawChanges;
  if (hasProcessor) return Clamp(framesAt(0.08), 1, Now.rate);
  const int enough = std::min(framesAt(0.02), std::max(framesAt(0.04), Now.rate / 10));
  return Clamp(enough, std::max(1, Now.rate / 30), Now.rate);
}

// At rest, the program only wakes up 20 times a second, and makes all frames that are due. An input ends the wait.
int FramesAtOnce() {
  const int most = IsAtRest() && !AtWork::Anywhere() ? std::max(1, Now.rate / 20) : 1;
  return StillPicture::IsNew() ? int(std::clamp<int64_t>(drawnIn + FramesToNext() - Now.frame, 1, most)) : most;
}

bool IsDue(int64_t frame) {
  if (frame < drawnIn + FramesToNext()) return false;
  drawnIn = frame;
  return true;
}

void Drawn(double seconds) { work = seconds; }
}  // namespace engine::NextPicture
