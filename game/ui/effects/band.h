// Draws the five colored lines along a path, with poppy on its left side. They appear one after the other when the
// widget is shown, and again when its scene becomes visible.
#pragma once

#include "engine/tween.h"
#include "engine/widget.h"
#include "game/ui/scene/scene_base.h"

namespace Ui {
using namespace engine;

class Band : public Widget, public VX::IOnActiveEnd {
  FIELDS_OF(Band, Widget, points, turn, pitch, width, rim, ends, after, seconds, begin)

 public:
  std::vector<vec2> points;  // corners of the middle line, relative to the pivot
  float turn = 0;            // radius of its arcs
  float pitch = 9, width = 5.4f;
  float rim = 0;            // extra width of the white line below each line, which stays when `color` makes them pale
  std::vector<float> ends;  // how far each line goes beyond the last point
  float after = 0, seconds = 0.6f;
  float begin = 0;  // the share that is visible from the start
  bool Listens() const override { return false; }
  void OnEnable() override;
  Task OnActiveEnd() override;
  void BeforeDrawing() override;
  void Build(Shape& shape) override;

 private:
  static constexpr size_t count = 5;
  float drawn_[count] = {}, built_[count] = {};
  Tween ways_[count];
};
}  // namespace Ui
