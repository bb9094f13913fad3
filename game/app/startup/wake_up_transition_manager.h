// Chooses the first screen behind the start: an interrupted live, the news, a login bonus, or the home screen. Each of
// these screens asks again when it is left.
#pragma once

#include <string>

namespace Live::WakeUpTransitionManager {
void WakeUp();
void GoOn();  // first runs the remaining steps of the start

struct FirstNews {
  bool isOpenFirstInformationPop = false;  // they have come up in this session
  bool isInformationOpenScene = false;     // they have come up by themselves: leaving them goes on with the next screen
};
}  // namespace Live::WakeUpTransitionManager
