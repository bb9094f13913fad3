// Shows the title of the song and its writers until the first note appears.
#pragma once

#include "engine/canvas.h"
#include "game/live/notes/music_game_manager.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
class EffectMusicTitle : public Component {
  FIELDS_OF(EffectMusicTitle, Component, picture_, name_, credits_)

 public:
  void Follow(const MusicGameManager& game);
  Task Load(int musicId);

  void LateUpdate() override;

 private:
  Ref<const MusicGameManager> game_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_;                  // takes the place of a missing picture
  std::vector<Ref<Text>> credits_;  // writer, composer and arranger
  Ref<Group> group_;
  bool isKnown_ = false, isWarmingUp_ = false;
};
}  // namespace Live::InGame
