// What is played: the song's title with its cover, and who wrote it, until the first note comes.
#pragma once

#include "game/live/notes/music_game_manager.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
class EffectMusicTitle : public Component {
  FIELDS_OF(EffectMusicTitle, Component, picture_, name_, credits_)

 public:
  void Follow(const MusicGameManager& game);
  Task Load(int musicId);
  Task Open();  // ends when the song may begin: an early first note leaves it too little time

  void LateUpdate() override;

 private:
  Ref<const MusicGameManager> game_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_;                  // in its place, if it cannot be had
  std::vector<Ref<Text>> credits_;  // of words, music and arrangement
  Ref<Group> group_;
  bool isKnown_ = false;
  float ahead_ = -1;  // seconds for which it was shown before the song; below 0: it is not open
};
}  // namespace Live::InGame
