// The board on which a card evolves: its costs, its effects, and afterwards the new picture.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/data/cards.h"
#include "game/data/player/item_data.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
using namespace engine;

// A material, and how many are needed.
class EvolveNeed : public Component {
  FIELDS_OF(EvolveNeed, Component, picture_, name_, count_, missing_)

 public:
  void Show(const ItemData& item, bool isFree);

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_, count_;
  Ref<GameObject> missing_;  // takes the color from the line to the new card
};

class EvolveBoard : public Component {
  FIELDS_OF(EvolveBoard, Component, before_, after_, frames_, attributes_, level_, needs_, mostBefore_, mostAfter_,
            totalBefore_, totalAfter_, evolve, board_, result_, picture_, rarityBefore_, rarityAfter_, title_, line_,
            next)

 public:
  Ref<Button> evolve, next;  // before and after it

  void Show(const Api::PlayerCard& card, bool isFree);
  Task ShowResult();  // of the card that it has shown

 private:
  Ref<VX::VX_ImageCustom> before_, after_;
  std::vector<Ref<Image>> frames_, attributes_;  // of both cards; the last frame is that of the result
  Ref<Text> level_;
  std::vector<Ref<EvolveNeed>> needs_;
  Ref<Text> mostBefore_, mostAfter_, totalBefore_, totalAfter_;
  std::vector<Ref<GameObject>> board_;  // hidden behind the new picture
  Ref<GameObject> result_;
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Image> rarityBefore_, rarityAfter_;
  Ref<Text> title_, line_;
  const MasterCard *old_ = nullptr, *new_ = nullptr;
};
}  // namespace Live
