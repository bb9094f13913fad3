// What fingers and keys do, on its way to the world. Windows, recordings and tests all put it in here.
#pragma once

#include <string>

#include "engine/touch.h"

namespace engine::Input {
struct Deed {
  enum Kind { Down, Move, Up, Cancel, Back, Text, Composition, Key };
  Kind kind = Down;
  int finger = 0;
  vec2 position{0};          // pixels from the bottom left
  std::string text;          // what was typed; of a key, its name
  int cursor = 0;            // in a composition
  double moment = Now.real;  // the first frame that is not earlier takes it
};
void Put(Deed deed);
void LiftAll();  // fingers that are down are cancelled: nobody will tell that they were lifted
// Whether a new finger could be mistaken for this one.
bool IsInUse(int finger);
}  // namespace engine::Input
