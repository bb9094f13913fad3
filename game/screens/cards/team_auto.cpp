#include "game/screens/cards/team_auto.h"

namespace Live {
REGISTER(TeamAuto)

void TeamAuto::OnAwake() {
  Dialog::OnAwake();
  attribute_ = {attributes_, AttributeType::NONE};
  strength_.Add(CardParameterType::All, strengths_.front());
  for (size_t i = 1; i < strengths_.size(); ++i) strength_.Add(CardParameterType(i), strengths_[i]);
  wish_ = {wishes_, MainCardSortPriority::NONE};
  attribute_.Listen(this, [] {});
  strength_.Listen(this, [] {});
  wish_.Listen(this, [] {});
  Attribute(), Strength(), Wish();  // shows them
}
MainCardSortPriority TeamAuto::Wish() const {
  using enum MainCardSortPriority;
  return wish_.Show({IgnoreSameCharacter, NONE, SkillLevelPriority, IgnoreHealAndGuardSkill});
}
}  // namespace Live
