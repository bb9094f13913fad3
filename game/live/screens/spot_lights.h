// Five lamps over a flat stage. They swing and glow with the beat, every second one opposite to its neighbours.
#pragma once

#include "engine/widget.h"

namespace Live::InGame {
using namespace engine;

class SpotLights : public Widget {
  FIELDS_OF(SpotLights, Widget, beats)

 public:
  float beats = 0;  // since the song has begun
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;
};
}  // namespace Live::InGame
