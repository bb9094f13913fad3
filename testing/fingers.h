// Fingers that touch canvases. Places are canvas units from the middle of the screen; each call makes a frame.
#pragma once

#include "engine/canvas.h"
#include "engine/platform/input.h"
#include "engine/world.h"

namespace engine {
inline void PutFinger(InputEvent::Kind kind, vec2 place, int finger) {
  Input::Put({.kind = kind, .finger = finger, .position = Canvas::UnitsToPixels(place)});
  World::Step();
}
inline void FingerDown(vec2 place, int finger = 0) { PutFinger(InputEvent::Down, place, finger); }
inline void FingerMove(vec2 place, int finger = 0) { PutFinger(InputEvent::Move, place, finger); }
inline void FingerUp(vec2 place, int finger = 0) { PutFinger(InputEvent::Up, place, finger); }
inline void Tap(vec2 place) {
  FingerDown(place);
  FingerUp(place);
}
inline void Swipe(vec2 from, vec2 step, int steps) {
  FingerDown(from);
  for (int i = 1; i <= steps; ++i) FingerMove(from + float(i) * step);
  FingerUp(from + float(steps) * step);
}
}  // namespace engine
