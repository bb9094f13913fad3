#include "game/screens/member/model/model_touch_area.h"

#include <cmath>

#include "engine/canvas.h"

namespace Live {
REGISTER(ModelTouchArea)

void ModelTouchArea::OnEndDrag(const Touch& touch) {
  const float distance = 60 * (Canvas::UnitsToPixels({1, 0}).x - Canvas::UnitsToPixels({0, 0}).x);
  if (touch.phase == Touch::Ended && std::abs(way_) > distance) Swiped(way_ < 0 ? 1 : -1);
}
}  // namespace Live
