// The staging of a draw: a letter, its cards face down, and then one after the other. As soon as they lie there, the
// player can go on to the next UR that is new to him, or else to the result.
#pragma once

#include "game/screens/gacha/staging/gacha_letter.h"
#include "game/screens/gacha/staging/gacha_show.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class GachaAnimationController : public Component, public VX::IOnActiveBegin, public VX::IOnActivated {
  FIELDS_OF(GachaAnimationController, Component, letter_, card_, spread_, show_, skip_, counter_, dashes_, count_)

 public:
  void Awake() override;
  void Update() override;
  Task OnActiveBegin() override;  // ends when everything that it shows is on the device
  void OnActivated() override;
  void SkipCardHolderAnimation() { letter_->Skip(); }

 private:
  Task Stage();
  Task ShowCards(size_t from);
  Task GoOnWith(size_t card);  // from the one that is shown now
  void Skip();
  void Spread();
  void Count(size_t shown);
  void ExitScene();

  Ref<GachaLetter> letter_;
  Ref<GachaAnimationCard> card_;  // the model of all cards
  Ref<Group> spread_;             // where they lie
  Ref<GachaShow> show_;
  Ref<Button> skip_;
  Ref<GameObject> counter_;
  std::vector<Ref<Widget>> dashes_;
  Ref<Text> count_;

  std::vector<GachaAnimationCardData> data_;
  std::vector<Ref<GachaAnimationCard>> cards_;
  TaskHandle stage_;
  size_t shown_ = 0;  // how many cards have turned
};
}  // namespace Live
