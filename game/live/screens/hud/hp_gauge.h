// The life gauge. It shows lost and gained life in another color for a moment.
#pragma once

#include "engine/image.h"
#include "engine/text.h"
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
  Ref<Image> bar_, change_, heart_;  // change_ lies behind the bar
  Ref<Text> number_;

  float whole_ = 0;                     // width of the full bar
  float currentRate_ = 1, before_ = 1;  // the shown rate, and the rate before the last loss
  float swell_ = 0;                     // extra scale of the heart while life rises
  int shown_ = -1;
  bool isLow_ = false;
};
}  // namespace Live::InGame
