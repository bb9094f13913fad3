// Presents one drawn card or item after the other.
#pragma once

#include "engine/canvas.h"
#include "game/screens/gacha/staging/gacha_animation_card.h"
#include "game/ui/effects/band.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
// The taps of somebody in a hurry.
class GachaTap : public Component {
  FIELDS_OF(GachaTap, Component)

 public:
  void Awake() override;
  void Tap() { isTapped_ = true; }
  Task Within(float seconds);  // ends earlier with a tap
  Task Come();                 // waits for a tap, however long

 private:
  bool isTapped_ = false;
};

class GachaShow : public Component {
  FIELDS_OF(GachaShow, Component, tap_, cheer_, rays_, scraps_, card_, picture_, sheets_, lines_, person_, band_,
            night_, columns_, notes_, facts_, rarity_, attribute_, newMark_, title_, name_, roma_, speech_, words_,
            next_)

 public:
  void Awake() override;
  // Loads its picture, while its back is still seen.
  void Prepare(const GachaAnimationCardData& data, bool isLast);
  Task Present(GachaAnimationCardData data);  // a new one stays until the player has seen it
  Task Leave();
  void GoOn();  // like its button, if that is there

 private:
  void Describe(const GachaAnimationCardData& data);
  Task Arrive(int characterId, bool isNew);
  Task ShowPicture(GachaAnimationCardData data);
  void Celebrate();  // an SR
  void Speak(const MasterCard& card);

  Ref<GachaTap> tap_;
  Ref<Group> cheer_;                   // behind the card of an SR
  std::vector<Ref<GameObject>> rays_;  // in it, with scraps of paper
  Ref<GameObject> scraps_;
  Ref<GameObject> card_;  // with the picture
  Ref<VX::VX_ImageCustom> picture_;
  std::vector<Ref<GameObject>> sheets_;  // below the picture, as many as lines sound
  std::vector<Ref<Stroke>> lines_;
  Ref<Image> person_;  // stands there before the picture when the card is rare
  Ref<Ui::Band> band_;
  Ref<Group> night_;                      // in which she arrives
  std::vector<Ref<GameObject>> columns_;  // of light
  std::vector<Ref<GameObject>> notes_;
  Ref<Group> facts_;
  Ref<Image> rarity_, attribute_;
  Ref<GameObject> newMark_;
  Ref<Text> title_, name_;
  Ref<Image> roma_;
  Ref<GameObject> speech_;
  Ref<Text> words_;
  Ref<Button> next_;
  vec3 place_{0};  // of the card
  bool isLoaded_ = false;
};
}  // namespace Live
