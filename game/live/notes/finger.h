// Fingers, as notes see them.
#pragma once

#include "engine/touch.h"
#include "game/framework/words.h"

namespace Live::InGame {
// What one finger did.
struct FingerMove {
  int id = 0;
  Touch::Phase phase = Touch::Began;
  vec2 position{0};  // in the play area
  double time = 0;   // seconds in the song when it happened, which lies up to a frame before the frame's own time

  bool IsLifted() const { return phase == Touch::Ended || phase == Touch::Canceled; }
};
// What all fingers did since the frame before this one, which stands at this time of the song.
void ReadFingers(double time, std::vector<FingerMove>& into);

// A finger from its press to its release. A Ref to it reads none from then on, also when another finger has its id.
class TouchData : public Thing {
 public:
  static constexpr int EmptyFingerID = -1;
  static constexpr float slidableDistance = 10;  // a finger that moves no further rests
  static constexpr float slideDistance = 50;     // no thumb rolls so far when it taps

  int fingerID = EmptyFingerID;
  vec2 beganPosition{0}, currentPosition{0}, previousPosition{0};
  double beganTime = 0;
  vec2 direction{0};      // in which it moves, of length 1; 0: it has not moved yet
  bool softLock = false;  // it holds a note, and so hits no other one

  void Begin(const FingerMove& move);
  void MoveTo(vec2 position);
  void Rest();  // what it did so far was no movement
  void End();
  void ResetRecord() { beganPosition = currentPosition; }  // it has hit something, and may slide on from here
  bool HasSlid() const;                                    // to somewhere else since then

 private:
  vec2 tail_{0};  // dragged along behind the finger, so that trembling does not turn it
};
}  // namespace Live::InGame
