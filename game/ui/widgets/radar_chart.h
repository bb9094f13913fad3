// A radar chart. The first value points up, and the others follow clockwise.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class VX_RadarChart : public Widget {
  FIELDS_OF(VX_RadarChart, Widget, _verticesPercentage, _radius, _texture)

 public:
  void SetVerticesPercentage(int index, float per);  // `per` is relative to the radius and can be above 1
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;

 private:
  std::vector<float> _verticesPercentage;
  float _radius = 1;
  Ref<Texture> _texture;  // covers the whole circle
};
}  // namespace VX
