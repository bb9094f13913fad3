// The score, with five lines below it that grow towards the next rank.
#pragma once

#include "engine/image.h"
#include "game/live/notes/music_game_manager.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class ScoreGauge : public Widget {
  FIELDS_OF(ScoreGauge, Widget, number_, discs_)

 public:
  void Follow(const MusicGameManager& game) { game_ = &game; }

  void Awake() override;
  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  void CountTo(int score);
  float EndOf(int score) const;
  Ref<const MusicGameManager> game_;
  Ref<Ui::Digits> number_;
  std::vector<Ref<Image>> discs_;  // the marks of C, B, A and S, each with its letter

  struct Mark {
    Ref<Image> disc, letter;
    float place = 0;   // x on the gauge
    float notice = 0;  // falls from 1 to 0 after the rank is reached
    bool isReached = false;
  };
  std::vector<Mark> marks_;
  int target_ = 0, step_ = 0;
  float end_ = 0;  // the shown end of the lines
};
}  // namespace Live::InGame
