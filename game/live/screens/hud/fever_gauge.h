// The fever gauge, an arch of five lines over the combo. A full gauge gets a white background, and a disc at its end
// counts the last seconds before fever time.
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

  // All from 0 to 1: the fill, the white background, and the extra width of the lines after a gain.
  struct Shown {
    float fill = 0, white = 0, swell = 0;
    bool operator==(const Shown&) const = default;
  } shown_;
  // The values of the last frame.
  float gauge_ = 0;
  bool isFever_ = false;
};
}  // namespace Live::InGame
