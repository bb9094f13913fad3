// The arch over the combo gathers fever, on all five lines at once. Full it stands on white, and a disc at its end
// counts the last seconds before the fever.
#pragma once

#include "game/live/notes/music_game_manager.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class FeverGauge : public Widget {
  FIELDS_OF(FeverGauge, Widget, disc_, seconds_)

 public:
  void Follow(const MusicGameManager& game) { game_ = &game; }

  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  void CountDown();
  Ref<const MusicGameManager> game_;
  Ref<GameObject> disc_;
  Ref<Ui::Digits> seconds_;

  // From 0 to 1: how full it is, how far it stands on white, and how thick its lines are, as something was gained.
  struct Shown {
    float fill = 0, white = 0, swell = 0;
    bool operator==(const Shown&) const = default;
  } shown_;
  // Of the last frame.
  float gauge_ = 0;
  bool isFever_ = false;
};
}  // namespace Live::InGame
