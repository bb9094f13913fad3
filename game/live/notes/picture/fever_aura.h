// Five lines that run round the screen in fever time and breathe with the song.
#pragma once

#include "engine/canvas.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class FeverAura : public Component {
  FIELDS_OF(FeverAura, Component)

 public:
  void Follow(MusicGameManager& game);

  void Awake() override;
  void LateUpdate() override;

 private:
  void OnFeverChanged(bool isFever);
  void Lay();

  Ref<MusicGameManager> game_;
  Ref<Group> group_;
  std::vector<Ref<Stroke>> lines_;  // five white ones, and the colors on them
  vec2 size_{0};                    // of the screen for which they are laid
  double since_ = 0;
};
}  // namespace Live::InGame
