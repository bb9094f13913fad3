// The lyrics of a music video, on a dark lower edge of the picture, with five lines below them that show the
// progress.
#pragma once

#include "engine/text.h"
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
  double since_ = 0, until_ = 0;  // song times of the present line
  float sung_ = 0;                // progress of the present line
};
}  // namespace Live::InGame
