// Shows the combo. In fever time the word below it changes from COMBO to FEVER.
#pragma once

#include "game/live/notes/music_game_manager.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class ComboCounter : public Component {
  FIELDS_OF(ComboCounter, Component, number_, combo_, fever_, letters_)

 public:
  void Follow(MusicGameManager& game);

  void LateUpdate() override;

 private:
  void OnFeverChanged(bool isFever);
  void Count(int combo);
  void Spell();
  Ref<const MusicGameManager> game_;
  Ref<Ui::Digits> number_;
  Ref<GameObject> combo_, fever_;  // the two words
  std::vector<Ref<GameObject>> letters_;

  float pop_ = 0;  // extra scale of the number after a hit
  bool isFever_ = false;
  double since_ = 0;  // when the word has changed
};
}  // namespace Live::InGame
