// The game-over screen: the curtain falls, one of the five says something kind, and the player can try again.
#pragma once

#include "engine/button.h"
#include "game/app/flow/figures/speaker.h"
#include "game/live/in_game_core.h"
#include "game/live/screens/result/result_stage.h"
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
  FIELDS_OF(Gameover, Component, retryButton, giveUpButton, curtain_, contents_, speaker_, score_, stage_)

 public:
  Ref<Button> retryButton, giveUpButton;
  void StartAnime(const InGameCore& core);
  void HideAllObject();  // raises the curtain and destroys the screen

 private:
  void ShowContents(bool isShown);
  Ref<GameObject> curtain_;
  std::vector<Ref<GameObject>> contents_;  // behind the idol and in front of her
  Ref<Speaker> speaker_;
  Ref<Ui::Digits> score_;
  Ref<ResultStage> stage_;
};
}  // namespace Live::InGame
