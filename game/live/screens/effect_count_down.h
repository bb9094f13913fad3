// The countdown before a song resumes. A ring closes on each beat, so that the player gets back into the rhythm.
#pragma once

#include "engine/widget.h"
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
  // The countdown restarts if the player leaves the game meanwhile.
  void OnApplicationPause(bool) override { frame_ = -1; }
  void OnApplicationFocus(bool isFocused) override;

 private:
  Ref<Ui::Digits> number_;
  int frame_ = 0;  // -1: the next frame is the first one
  bool isAway_ = false;
};
}  // namespace Live::InGame
