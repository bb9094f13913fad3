// Five lines that show a progress: each of them is a fifth of it.
#pragma once

#include "engine/widget.h"

namespace Ui {
using namespace engine;

class FillingLines : public Widget {
  FIELDS_OF(FillingLines, Widget, share)

 public:
  float share = 0;
  static float ShareOf(float share, int line);  // how full that line is then, 0 to 1
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};
}  // namespace Ui
