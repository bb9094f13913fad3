// A radar chart. The first value points up, and the others follow clockwise.
#pragma once

#include "engine/widget.h"
#include "game/framework/words.h"

namespace VX {
class VX_RadarChart : public Widget {
  FIELDS_OF(VX_RadarChart, Widget, verticesPercentage_, radius_, texture_)

 public:
  void SetVerticesPercentage(int index, float per);  // `per` is relative to the radius and can be above 1
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;

 private:
  std::vector<float> verticesPercentage_;
  float radius_ = 1;
  Ref<Texture> texture_;  // covers the whole circle
};
}  // namespace VX
