// A pulsing red frame while life is low or a dancer slips.
#pragma once

#include "engine/widget.h"
#include "game/live/notes/music_game_manager.h"
#include "game/live/score_engine.h"

namespace Live::InGame {
class FailAura : public Widget {
  FIELDS_OF(FailAura, Widget)

 public:
  void Follow(const MusicGameManager& game, const ScoreEngine& stage);

  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  bool IsDue() const;
  Ref<const MusicGameManager> game_;
  Ref<const ScoreEngine> stage_;
  float strength_ = 0;
};
}  // namespace Live::InGame
