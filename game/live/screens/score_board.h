// Score, combo and life of who plays.
#pragma once

#include "game/live/notes/music_game_manager.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class ScoreBoard : public Component {
  FIELDS_OF(ScoreBoard, Component, score_, gauge_, ranks_, combo_, lifeBar_, life_)

 public:
  void Follow(const MusicGameManager& game) { game_ = &game; }

  void Awake() override;
  void LateUpdate() override;

 private:
  float GaugeOf(int score) const;
  Ref<const MusicGameManager> game_;
  Ref<Ui::Digits> score_;
  Ref<GameObject> gauge_, ranks_;  // the five lines that grow, and what stands on them
  Ref<Ui::Digits> combo_;
  Ref<GameObject> lifeBar_;
  Ref<Text> life_;

  std::vector<Ref<GameObject>> lines_;
  struct Rank {
    Ref<Image> disc;
    Ref<Text> letter;
    float Place() const { return disc->Object()->localPosition.x; }
  };
  std::vector<Rank> all_;  // from C to S
  float shown_ = 0, lifeWidth_ = 0, pop_ = 0;
  int lifeShown_ = -1;
};
}  // namespace Live::InGame
