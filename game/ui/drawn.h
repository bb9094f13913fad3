// Draws the Stroke of its object from its beginning when it is shown.
#pragma once

#include "engine/canvas.h"

namespace Ui {
using namespace engine;

class Drawn : public Component {
  FIELDS_OF(Drawn, Component, after, seconds, begin)

 public:
  float after = 0, seconds = 0.6f;
  float begin = 0;  // the share that is there from the start
  void OnEnable() override;

 private:
  float end_ = -1;
};
}  // namespace Ui
