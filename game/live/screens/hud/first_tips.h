// Explains life, fever and skills to a new player in his first song, each when it matters for the first time.
#pragma once

#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class FirstTips : public Component {
  FIELDS_OF(FirstTips, Component, tips_)

 public:
  void Follow(MusicGameManager& game);
  void LateUpdate() override;

 private:
  enum Tip { Life, Fever, Skill };
  void Tell(Tip tip);
  Ref<MusicGameManager> game_;
  std::vector<Ref<GameObject>> tips_;  // in the order of Tip
  std::vector<double> ends_;           // times in the song at which they leave; 0: they have not been told
};
}  // namespace Live::InGame
