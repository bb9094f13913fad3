// The effect at the end of a finished song: five lines shoot across the screen, and FULL COMBO or CLEAR falls on them.
#pragma once

#include "engine/widget.h"
#include "game/live/in_game_core.h"
#include "game/live/notes/picture/pen.h"

namespace Live::InGame {
class EffectGameClear : public Widget {
  FIELDS_OF(EffectGameClear, Widget)

 public:
  Task Play(Ref<InGameCore> core);  // with sounds, and the voice of the unit's first member

  void Awake() override;
  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  struct Letter {
    Ref<Sprite> sprite;
    vec2 place;
  };
  void Cheer(const InGameCore& core) const;
  void DrawLines(Pen& pen, float age, float gone) const;
  void DrawConfetti(Pen& pen, float age) const;

  std::vector<Letter> fullCombo_, clear_;
  Ref<Sprite> disc_;
  bool isFullCombo_ = false;
  double since_ = -1e9;
};
}  // namespace Live::InGame
