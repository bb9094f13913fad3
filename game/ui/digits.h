// A number in the game's own lettering.
#pragma once

#include "engine/widget.h"

namespace Ui {
using namespace engine;

class Digits : public Widget {
  FIELDS_OF(Digits, Widget, value, places, isGrouped, scale, outline, outlineColor, zeroColor)

 public:
  int value = 0;
  // The number of digits, filled up with zeros from the left end. 0: as many as the value has, centred on the pivot.
  int places = 0;
  bool isGrouped = false;  // with commas: 984,120
  float scale = 1;
  float outline = 0;  // its width
  Color outlineColor = kBlack, zeroColor = kWhite;

  void Awake() override;
  bool Accepts(const Touch&) override { return false; }
  vec2 WantedSize(float width = 1e9f) const override;
  void Build(Shape& shape) override;

 private:
  struct Row;
  Row Write() const;
  Ref<Sprite> pictures_[11];  // 0 to 9 and the comma
};
}  // namespace Ui
