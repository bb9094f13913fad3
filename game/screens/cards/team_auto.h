// The wishes for a team that forms itself.
#pragma once

#include "game/app/flow/dialog.h"
#include "game/data/player/units/unit_utility.h"

namespace Live {
class TeamAuto : public Dialog {
  FIELDS_OF(TeamAuto, Dialog, attributes_, strengths_, wishes_)

 public:
  AttributeType Attribute() const;
  CardParameterType Strength() const;
  MainCardSortPriority Wish() const;

 private:
  std::vector<Ref<Toggle>> attributes_;  // all of them, then as in AttributeType
  std::vector<Ref<Toggle>> strengths_;   // all of them, then from Vocal on
  std::vector<Ref<Toggle>> wishes_;      // as in MainCardSortPriority
};
}  // namespace Live
