// An item with two buttons that change how many of it the player wants to use. They count on while they are held.
#pragma once

#include "engine/text.h"
#include "game/data/player/item_data.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/button.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class ItemCounter : public Component {
  FIELDS_OF(ItemCounter, Component, picture_, name_, held_, count_, minus_, plus_)

 public:
  Event<int> Changed;  // by how many
  void Awake() override;
  void Show(const ItemData& item, bool hasRoom = true);  // hasRoom: there can be more of it

 private:
  Ref<VX::VX_ImageCustom> picture_;
  Ref<Text> name_, held_;
  Ref<Ui::Digits> count_;
  Ref<VX::VX_Button> minus_, plus_;
  int shownId_ = 0;
};
}  // namespace Live
