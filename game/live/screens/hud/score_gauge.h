// The score, and below it five lines that grow from rank to rank.
#pragma once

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
  std::vector<Ref<Image>> discs_;  // of C, B, A and S, each with its letter

  struct Mark {
    Ref<Image> disc, letter;
    float place = 0;   // on the lines
    float notice = 0;  // it was reached just now: falls from 1 to 0
    bool isReached = false;
  };
  std::vector<Mark> marks_;
  int target_ = 0, step_ = 0;
  float end_ = 0;  // of the lines
};
}  // namespace Live::InGame
