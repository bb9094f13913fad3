// The place of a live model: she reacts to a tap, and a finger that moves to the side brings the next idol.
#pragma once

#include "engine/widget.h"

namespace Live {
using namespace engine;

class ModelTouchArea : public Widget {
  FIELDS_OF(ModelTouchArea, Widget)

 public:
  Event<vec2> Tapped;  // where on the screen
  Event<int> Swiped;   // -1 or 1
  void Build(Shape&) override {}
  void OnDown(const Touch&) override { isDrag_ = false; }
  void OnBeginDrag(const Touch&) override { way_ = 0, isDrag_ = true; }
  void OnDrag(const Touch& touch) override { way_ += touch.moved.x; }
  void OnEndDrag(const Touch& touch) override;
  void OnClick(const Touch& touch) override {
    if (!isDrag_) Tapped(touch.position);
  }

 private:
  float way_ = 0;
  bool isDrag_ = false;
};
}  // namespace Live
