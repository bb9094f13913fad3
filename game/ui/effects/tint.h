// The background of a screen: a vertical gradient between two colours.
#pragma once

#include "engine/tween.h"
#include "engine/widget.h"

namespace Ui {
using namespace engine;

class Tint : public Widget {
  FIELDS_OF(Tint, Widget, bottom)

 public:
  Color bottom = kWhite;  // `color` is the colour at the top
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
  void ChangeTo(const Color& itsTop, const Color& itsBottom);  // takes as long as a step of a carousel

 private:
  Tween topChange_, bottomChange_;
};
}  // namespace Ui
