// Values as the corners of a shape round its pivot: the first one stands upright, the others follow clockwise.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
class VX_RadarChart : public Widget {
  FIELDS_OF(VX_RadarChart, Widget, _verticesPercentage, _radius, _texture)

 public:
  void SetVerticesPercentage(int index, float per);  // a share of the radius; above 1 it reaches beyond
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;

 private:
  std::vector<float> _verticesPercentage;
  float _radius = 1;
  Ref<Texture> _texture;  // lies over the whole circle
};
}  // namespace VX
