// What the system tells a program with a window.
#pragma once

#include "engine/ref.h"

namespace engine {
class Typist;

struct SystemState {
  bool isPaused = false, hasFocus = true, isAskedToEnd = false;
};
const SystemState& System();
void BeginToHear();                 // after the window has been opened
void WaitForInput(double seconds);  // returns early when something happens
Ref<Typist> CurrentTypist();
}  // namespace engine
