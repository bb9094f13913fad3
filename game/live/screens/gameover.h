// The game-over screen: the curtain falls, one of the five says something kind, and the player can try again.
#pragma once

#include "engine/button.h"
#include "game/live/in_game_core.h"
#include "game/live/screens/speaker.h"
#include "game/ui/digits.h"

namespace Live::InGame {
// A striped curtain with the five lines as its hem.
class FallingCurtain : public Widget {
  FIELDS_OF(FallingCurtain, Widget)

 public:
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

class Gameover : public Component {
  FIELDS_OF(Gameover, Component, retryButton, giveUpButton, curtain_, contents_, speaker_, score_)

 public:
  Ref<Button> retryButton, giveUpButton;
  void StartAnime(int score);
  void HideAllObject();  // raises the curtain and destroys the screen

 private:
  Ref<GameObject> curtain_, contents_;
  Ref<Speaker> speaker_;
  Ref<Ui::Digits> score_;
};
}  // namespace Live::InGame
