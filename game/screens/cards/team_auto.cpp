#include "game/screens/cards/team_auto.h"

#include <algorithm>

namespace Live {
REGISTER(TeamAuto)

static int Chosen(const std::vector<Ref<Toggle>>& toggles) {
  const auto chosen = std::ranges::find_if(toggles, [](const Ref<Toggle>& one) { return one->IsOn(); });
  return chosen == toggles.end() ? 0 : int(chosen - toggles.begin());
}
AttributeType TeamAuto::Attribute() const { return AttributeType(Chosen(attributes_)); }
CardParameterType TeamAuto::Strength() const {
  const int chosen = Chosen(strengths_);
  return chosen ? CardParameterType(int(CardParameterType::Vocal) + chosen - 1) : CardParameterType::All;
}
MainCardSortPriority TeamAuto::Wish() const { return MainCardSortPriority(Chosen(wishes_)); }
}  // namespace Live
