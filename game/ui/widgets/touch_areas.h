// Areas that are touched, but not seen.
#pragma once

#include "engine/widget.h"
#include "game/framework/words.h"

namespace Live {
// Takes the touches in its rectangle.
class GraphicCast : public Widget {
  FIELDS_OF(GraphicCast, Widget)

 public:
  void Build(Shape&) override {}
};

// Notices a finger that rests on its rectangle, whatever else takes the touch.
class OverlayButton : public Component {
  FIELDS_OF(OverlayButton, Component, touchOverTime)

 public:
  float touchOverTime = 3;  // seconds
  Event<> touchEvent;       // comes again each time that they have passed
  void Update() override;

 private:
  float since_ = 0;
};
}  // namespace Live
