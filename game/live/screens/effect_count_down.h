// 3, 2, 1: before a song goes on after a continue, a ring closes on each beat, so that the hands find back.
#pragma once

#include "engine/canvas.h"
#include "game/ui/digits.h"

namespace Live::InGame {
using namespace engine;

class EffectCountDown : public Widget {
  FIELDS_OF(EffectCountDown, Widget, number_)

 public:
  Task Play();

  void Awake() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;
  // A player who leaves the game meanwhile gets the whole count once more.
  void OnApplicationPause(bool) override { frame_ = 0; }
  void OnApplicationFocus(bool isFocused) override;

 private:
  Ref<Ui::Digits> number_;
  int frame_ = 0;
  bool isAway_ = false;
};
}  // namespace Live::InGame
