// The fingers that have come down on a widget and still hold it, for gestures with one or two of them:
//
//   void Board::OnDown(const Touch& touch) { fingers_.Add(touch); }
//   const std::vector<Touch> held = fingers_.Find();  // in each frame
//   if (held.size() == 1) place += held[0].moved;
#pragma once

#include <algorithm>

#include "engine/canvas.h"
#include "engine/touch.h"

namespace Ui {
using namespace engine;

class HeldFingers {
 public:
  bool AreNone() const { return fingers_.empty(); }
  void Add(const Touch& touch) {
    if (!std::ranges::count(fingers_, touch.finger)) fingers_.push_back(touch.finger);
  }
  // Their positions and movements are in units of a canvas. Fingers that were lifted are forgotten.
  std::vector<Touch> Find() {
    const float pixels = Canvas::UnitsToPixels({1, 0}).x - Canvas::UnitsToPixels({0, 0}).x;
    std::vector<Touch> held;
    for (Touch touch : Touches()) {
      if (touch.phase >= Touch::Ended || !std::ranges::count(fingers_, touch.finger)) continue;
      touch.position /= pixels;
      touch.moved /= pixels;
      held.push_back(touch);
    }
    fingers_.clear();
    for (const Touch& touch : held) fingers_.push_back(touch.finger);
    return held;
  }

 private:
  std::vector<int> fingers_;
};
}  // namespace Ui
