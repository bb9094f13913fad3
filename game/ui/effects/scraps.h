// Scraps of paper in the five colors, around something to celebrate.
#pragma once

#include "engine/widget.h"

namespace Ui {
using namespace engine;

class Scraps : public Widget {
  FIELDS_OF(Scraps, Widget, scraps, width)

 public:
  std::vector<vec4> scraps;  // x and y of the beginning from the upper left, the angle downwards, the length; 0: a dot
  float width = 10;
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};
}  // namespace Ui
