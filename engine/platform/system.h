// Events of the window system.
#pragma once

#include "engine/ref.h"

namespace engine {
class Typist;

struct SystemState {
  bool isPaused = false, hasFocus = true, isAskedToEnd = false;
  double lastInput = 0;  // time on the steady clock of the last event that a person may have caused
};
const SystemState& System();
void CountAsInput(double moment);  // also of recorded touches and automatic players
void BeginToHear();                // called once after the window was opened
// Reads the input events since the last call and stores their times. Long work within a frame, like drawing, calls it
// in between, so that each event reaches the frame in which it happened.
void HearInput();
void WaitForInput(double seconds);  // returns early when there is an event
bool IsWatched();                   // somebody may look on without touching anything, see Device::KeepScreenOn
Ref<Typist> CurrentTypist();
}  // namespace engine
