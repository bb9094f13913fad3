// Life. What was just lost, and what is about to come, stays to be seen for a moment.
#pragma once

#include "engine/canvas.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class HpGauge : public Component {
  FIELDS_OF(HpGauge, Component, bar_, change_, heart_, number_)

 public:
  void Follow(const MusicGameManager& game) { game_ = &game; }
  void Reset() { currentRate_ = before_ = 1; }

  void Awake() override;
  void LateUpdate() override;

 private:
  void Move(float target);
  Ref<const MusicGameManager> game_;
  Ref<Image> bar_, change_, heart_;  // the change lies behind the bar
  Ref<Text> number_;

  float whole_ = 0;                     // width of a full bar
  float currentRate_ = 1, before_ = 1;  // as it is shown, and before it began to fall
  float swell_ = 0;                     // of the heart, which takes what comes
  int shown_ = -1;
  bool isLow_ = false;
};
}  // namespace Live::InGame
