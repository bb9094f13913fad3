// In fever time the five lines leave the fever gauge, run round the screen and pulse with the beat. They bring the sign
// of the song's attribute along, which moves in its own way.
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
  void SetStrength(float strength);
  void Lay();
  void Run(double seconds);
  void SetupAttribute(AttributeType attribute);
  void MoveSigns(double beats);

  Ref<MusicGameManager> game_;
  std::vector<Ref<Stroke>> lines_;  // five white outlines and the five colored lines on them
  std::vector<Ref<Image>> signs_;
  size_t attributes_[5]{};  // of the signs, without NONE
  float frame_[5]{};        // the share of each path at which it reaches the edge of the screen
  vec2 size_{0};            // screen size that the paths are made for
  bool isOn_ = false;
  float strength_ = 0;
  double since_ = 0;
};
}  // namespace Live::InGame
