// Score, combo and life of who plays.
#pragma once

#include "game/gallery/playfield.h"
#include "game/ui/digits.h"

namespace Gallery {
class ScoreBoard : public Component {
  FIELDS_OF(ScoreBoard, Component, playfield_, score_, gauge_, ranks_, combo_, lifeBar_, life_)

 public:
  void Awake() override;
  void LateUpdate() override;

 private:
  Ref<Playfield> playfield_;
  Ref<Ui::Digits> score_;
  Ref<GameObject> gauge_, ranks_;  // the five lines that grow, and what stands on them
  Ref<Ui::Digits> combo_;
  Ref<GameObject> lifeBar_;
  Ref<Text> life_;

  std::vector<Ref<GameObject>> lines_;
  struct Rank {
    Ref<Image> disc;
    Ref<Text> letter;
  };
  std::vector<Rank> all_;
  float shown_ = 0, lifeWidth_ = 0, pop_ = 0;
  int lifeShown_ = -1;
};
}  // namespace Gallery
