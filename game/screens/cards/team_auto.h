// The wishes for a team that forms itself.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/data/player/units/unit_utility.h"

namespace Live {
struct WishedAttribute : Choice<AttributeType> {};
struct WishedStrength : Choice<CardParameterType> {};
struct WishedCards : Choice<MainCardSortPriority> {};

class TeamAuto : public Dialog {
  FIELDS_OF(TeamAuto, Dialog, attributes_, strengths_, wishes_)

 public:
  AttributeType Attribute() const { return attribute_.Show(); }
  CardParameterType Strength() const { return strength_.Show(); }
  MainCardSortPriority Wish() const;

 protected:
  void OnAwake() override;

 private:
  std::vector<Ref<Toggle>> attributes_;  // all of them, then as in AttributeType
  std::vector<Ref<Toggle>> strengths_;   // all of them, then from Vocal on
  std::vector<Ref<Toggle>> wishes_;      // as in MainCardSortPriority
  ChoiceRow<WishedAttribute> attribute_;
  ChoiceRow<WishedStrength> strength_;
  ChoiceRow<WishedCards> wish_;
};
}  // namespace Live
