// The label of a song: its cover, name, attribute and difficulty.
#pragma once

#include "engine/text.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
using namespace engine;

class SongLabel : public Component {
  FIELDS_OF(SongLabel, Component, jacket_, attribute_, title_, difficulty_, sign_, level_)

 public:
  void Show(const InGameLiveParameter& live);

 private:
  void SetDifficulty(DifficultyType difficulty, int level);

  Ref<VX::VX_ImageCustom> jacket_;
  Ref<Image> attribute_;
  Ref<Text> title_;
  Ref<Plate> difficulty_;  // difficulty_ holds the sign and the level
  Ref<Image> sign_;
  Ref<Text> level_;
};
}  // namespace Live::InGame
