// A card with all that it can do. It grows here, without asking a server.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/data/player/owned_card.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class CardDetail : public Dialog {
  FIELDS_OF(CardDetail, Dialog, picture, rarity, attribute, name, title, line, level, mostLevel, way, missing, breaks,
            bars, values, total, life, skill, skillName, skillLevel, skillText, leader, leaderName, leaderText, evolve,
            breakLimit, practice)

 public:
  void Show(std::shared_ptr<OwnedCard> card);
  Event<> Changed;  // the card

 protected:
  void OnAwake() override;
  void OnCloseBefore() override;
  Task OnOpenPopupComplete() override;

 private:
  void ShowKind();    // what all cards like this one have
  void ShowGrowth();  // and what only this one has

  Ref<VX::VX_ImageCustom> picture;
  Ref<Image> rarity, attribute;
  Ref<Text> name, title, line;
  Ref<Ui::Digits> level;
  Ref<Text> mostLevel;
  Ref<GameObject> way;  // to the highest level
  Ref<Text> missing;    // experience for the next one
  std::vector<Ref<GameObject>> breaks;
  std::vector<Ref<GameObject>> bars;  // as high as the highest value that it can have
  std::vector<Ref<Text>> values;
  Ref<Text> total, life;
  Ref<Image> skill;
  Ref<Text> skillName, skillLevel, skillText;
  Ref<Image> leader;
  Ref<Text> leaderName, leaderText;
  Ref<Button> evolve, breakLimit, practice;

  std::shared_ptr<OwnedCard> card_;
  std::vector<Tween> growth_;
};
}  // namespace Live
