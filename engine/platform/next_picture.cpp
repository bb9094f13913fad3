#include "engine/platform/next_picture.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/assets/loaded_bundles.h"
#include "engine/core/core.h"
#include "engine/platform/pace.h"
#include "engine/platform/plain_window.h"
#include "engine/platform/screen.h"
#include "engine/platform/system.h"
#include "engine/render/still_picture.h"

namespace engine::NextPicture {
static int64_t drawnIn = 0;
static int patience = 1;  // frames until the next picture

// Drawing is most of the work where no graphics processor does it. So each place of the picture is only drawn again
// when something has moved there by a pixel or two, if this saves something: an idol who breathes is drawn a few times
// a second, and one who waves beside her in every frame. If nobody touches anything for a while, pictures become fewer
// in any case. The first change after a rest, films, and what moves the whole picture, like a concert, are shown in
// every frame.
static int FramesToNextPicture(double seconds) {  // of work for the last one
  static const bool isInSoftware = Screen::DrawsInSoftware();
  const bool isFilm = std::exchange(StillPicture::isWatched, false);
  if (!isInSoftware || isFilm || StillPicture::IsBusy()) return 1;

  constexpr double slowShare = 0.08;  // of the time
  constexpr int fewest = 6;           // pictures a second
  const auto forShare = [&](double share) { return int(std::ceil(seconds / share * Now.rate)); };
  const int frames = StillPicture::Rest(PlainWindow::Differences(), Clamp(forShare(slowShare), 1, Now.rate / fewest));

  struct Stage {
    double since, share;
    int most;  // pictures a second
  };
  static constexpr Stage stages[] = {{60, 0.06, 15}, {5, 0.16, 30}};
  const double untouched = SteadyTime() - System().lastInput;
  for (const auto& [since, share, most] : stages)
    if (untouched > since) return std::max(frames, Clamp(forShare(share), Now.rate / most, Now.rate));
  return frames;
}

// When nobody has touched anything for a while, and the picture does not change or not in every frame, the program only
// wakes up 20 times a second. It then makes all frames that are due. An input ends the wait.
int FramesAtOnce() {
  constexpr double rest = 5;
  const bool isAtRest = !isFirstSceneAwaited && !AtWork::Anywhere() && SteadyTime() > System().lastInput + rest;
  const int64_t toNextPicture = drawnIn + patience - Now.frame;
  const int most = StillPicture::IsNew() ? int(std::min<int64_t>(toNextPicture, Pace::kMost)) : Pace::kMost;
  return isAtRest ? std::clamp(Now.rate / 20, 1, std::max(most, 1)) : 1;
}

bool IsDue(int64_t frame) {
  constexpr int whileLoading = 12;  // a login may take longer, and shows that it does
  constexpr double answer = 0.7;    // seconds that a screen takes to answer a touch
  StillPicture::isAwaited = SteadyTime() < System().lastInput + answer;
  if (isFirstSceneAwaited) patience = whileLoading;
  else if (StillPicture::isAwaited) patience = 1;
  if (frame < drawnIn + patience) return false;
  drawnIn = frame;
  return true;
}

void Drawn(double seconds) { patience = FramesToNextPicture(seconds); }
}  // namespace engine::NextPicture
