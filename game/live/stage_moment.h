// The moment of the song that the stage shows in this frame.
#pragma once

namespace Live::InGame {
struct StageMoment {
  static inline double moment = -1;
  static inline bool hasJumped = true;   // it does not follow from the frame before: what swings starts anew
  static inline bool isResting = false;  // it is that of the frame before: no music plays
};
}  // namespace Live::InGame
