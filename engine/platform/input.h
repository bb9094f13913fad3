// The queue of input events. Windows, recordings and tests put their events here.
#pragma once

#include <string>

#include "engine/touch.h"

namespace engine {
void TakeInput();  // in each frame: the events up to its time

struct InputEvent {
  enum Kind { Down, Move, Up, Cancel, Back, Text, Composition, Key, Scroll, Tools };
  Kind kind = Down;
  int finger = 0;
  vec2 position{0};          // pixels from the bottom left
  std::string text;          // the typed text, or the name of a key
  int cursor = 0;            // its position in the text of a composition
  vec2 steps{0};             // of the mouse wheel or an arrow key: to the right and upwards
  double moment = Now.real;  // time on the steady clock; the event is handled in the first frame at or after it
};

namespace Input {
void Put(InputEvent event);
void LiftAll();                            // cancels all touches
const std::vector<InputEvent>& Scrolls();  // those of the current frame
// Whether events of this finger are still being handled, so that its number cannot be used for another one.
bool IsInUse(int finger);
bool IsTapWaiting();  // a finger has come down or gone up since the last frame
}  // namespace Input
}  // namespace engine
