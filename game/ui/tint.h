// The field behind a screen: one colour that becomes another on the way down.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"

namespace Ui {
using namespace engine;

class Tint : public Widget {
  FIELDS_OF(Tint, Widget, bottom)

 public:
  Color bottom = kWhite;  // the widget's own colour is that of its top
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
  void ChangeTo(const Color& itsTop, const Color& itsBottom);  // within a step of a carousel

 private:
  Tween topChange_, bottomChange_;
};
}  // namespace Ui
