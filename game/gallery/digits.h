// A number in the game's own lettering.
#pragma once

#include "engine/canvas.h"

namespace Gallery {
using namespace engine;

class Digits : public Widget {
  FIELDS_OF(Digits, Widget, value, places, scale, edge, edgeColor, zeroColor)

 public:
  int value = 0;
  int places = 0;  // filled up with zeros from the left end; 0: as many as it has, in the middle
  float scale = 1;
  float edge = 0;  // width of the outline
  Color edgeColor = kBlack, zeroColor = kWhite;

  void Awake() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  Ref<Sprite> pictures_[10];
};
}  // namespace Gallery
