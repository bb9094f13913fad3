// The words of a music video. Five lines below them run with the song.
#pragma once

#include "engine/canvas.h"
#include "game/live/notes/music_game_manager.h"
#include "game/live/score_engine.h"

namespace Live::InGame {
class Lyrics : public Widget {
  FIELDS_OF(Lyrics, Widget, text_)

 public:
  void Follow(const MusicGameManager& game, ScoreEngine& stage);

  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  void SetLyrics(const std::string& wordId);
  Ref<const MusicGameManager> game_;
  Ref<Text> text_;
  double since_ = 0, until_ = 0;  // they are sung
  float sung_ = 0;                // the share of them
};
}  // namespace Live::InGame
