// In fever time the five lines leave their arch, run round the picture and breathe with the song.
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
  void Run(double seconds);

  Ref<MusicGameManager> game_;
  Ref<Group> group_;
  std::vector<Ref<Stroke>> lines_;  // five white ones, and the colors on them
  float frame_[5]{};                // the share of each way after which it runs round the picture
  vec2 size_{0};                    // of the screen for which they are laid
  bool isOn_ = false;
  double since_ = 0;
};
}  // namespace Live::InGame
