// The end of a live in which no life was left: the curtain falls, one of the five has a kind word, and the song can be
// tried again.
#pragma once

#include "game/live/in_game_core.h"
#include "game/live/screens/speaker.h"
#include "game/ui/digits.h"

namespace Live::InGame {
// Stripes of cloth from the upper edge of the screen, with the five lines as their hem.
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
  void HideAllObject();  // the curtain rises, and the page ends

 private:
  Ref<GameObject> curtain_, contents_;
  Ref<Speaker> speaker_;
  Ref<Ui::Digits> score_;
};
}  // namespace Live::InGame
