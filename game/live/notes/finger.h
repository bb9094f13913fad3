// Fingers, as notes see them.
#pragma once

#include "engine/touch.h"
#include "game/framework/words.h"

namespace Live::InGame {
// One finger in one frame.
struct FingerMove {
  int id = 0;
  Touch::Phase phase = Touch::Began;
  vec2 position{0};  // in the play area
  double time = 0;   // seconds in the song when it happened, which lies up to a frame before the frame's own time
};

// A finger from its press to its release. A Ref to it reads none from then on, also when another finger has its id.
class TouchData : public Thing {
 public:
  int fingerID = -1;
  vec2 beganPosition{0}, currentPosition{0}, previousPosition{0};
  double beganTime = 0;
  bool softLock = false;  // it holds a note, and so hits no other one
};
}  // namespace Live::InGame
