// The five lines, as the pause draws them.
#pragma once

#include "engine/canvas.h"

namespace Live::InGame {
using namespace engine;

// They come from both sides of the screen and stop before a window in its middle: a rest.
class RestingLines : public Widget {
  FIELDS_OF(RestingLines, Widget, gap)

 public:
  float gap = 1;  // 0: they meet in the middle; 2: they are still outside
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

// How much of a song has been played.
class SongPosition : public Widget {
  FIELDS_OF(SongPosition, Widget, share)

 public:
  float share = 0;
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};
}  // namespace Live::InGame
