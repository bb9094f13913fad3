// The costumes of a team in lives. Each has a button for her next costume, and there are wishes for all.
#pragma once

#include "game/api/records/data/cards.h"
#include "game/app/flow/dialog.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class TeamCostumes : public Dialog {
  FIELDS_OF(TeamCostumes, Dialog, members_, wishes_)

 public:
  struct Member {
    Ref<GameObject> place;
    Ref<VX::VX_ImageCustom> picture;
    Ref<Button> change;
    Ref<Text> costume;
    FIELDS(Member, place, picture, change, costume)
  };
  using Dialog::Open;
  void Open(const Api::PlayerUnit& unit);
  const Api::PlayerUnit& Unit() const { return unit_; }

 private:
  void Show();
  Api::PlayerUnit unit_;
  std::vector<Member> members_;      // from left to right
  std::vector<Ref<Button>> wishes_;  // in the order of CostumeAutoSelectPriority
};
}  // namespace Live
