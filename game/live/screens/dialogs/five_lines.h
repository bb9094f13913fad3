// The five lines in dialogs.
#pragma once

#include "engine/widget.h"

namespace Live::InGame {
using namespace engine;

// Five lines that come from both sides of the screen and stop before the dialog.
class RestingLines : public Widget {
  FIELDS_OF(RestingLines, Widget, gap)

 public:
  float gap = 1;  // 0: the lines meet in the middle; 1: they stop at the dialog; 2: they are outside the screen
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

// The life that a continue restores: each line is shorter than the one above it.
class LifeLines : public Widget {
  FIELDS_OF(LifeLines, Widget)

 public:
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

// The position in the song.
class SongPosition : public Widget {
  FIELDS_OF(SongPosition, Widget, share)

 public:
  float share = 0;
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};
}  // namespace Live::InGame
