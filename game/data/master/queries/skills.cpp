#include "game/data/master/queries/skills.h"

namespace Live {
int MasterSkillVariableUtility::GetLeveledVariable(const MasterSkillVariable& data, int lv) {
  using Row = MasterSkillVariable;
  constexpr int Row::*columns[] = {
      &Row::Level1Argument, &Row::Level2Argument, &Row::Level3Argument, &Row::Level4Argument, &Row::Level5Argument,
      &Row::Level6Argument, &Row::Level7Argument, &Row::Level8Argument, &Row::Level9Argument, &Row::Level10Argument};
  if (!Assert(lv >= 1 && lv <= 10, "a skill has the levels 1 to 10")) return 0;
  return data.*columns[lv - 1];
}

LeaderSkillCategory MasterLeaderSkillReadable::Category() const {
  return Master ? LeaderSkillCategory(Master->LeaderSkillCategory) : LeaderSkillCategory::NONE;
}
AttributeType MasterLeaderSkillReadable::GetAttribute() const {
  const bool hasAttribute =
      Category() == LeaderSkillCategory::ParameterUp || Category() == LeaderSkillCategory::SkillProbabilityUp;
  return hasAttribute ? AttributeType(Master->LeaderSkillArgument1) : AttributeType::AllMusic;
}
float MasterLeaderSkillReadable::GetParameterCoefficient(AttributeType attr, CardParameterType param) const {
  if (Category() != LeaderSkillCategory::ParameterUp) return 1;
  const auto whom = AttributeType(Master->LeaderSkillArgument1);
  const auto what = CardParameterType(Master->LeaderSkillArgument2);
  if (whom != AttributeType::AllAttribute && whom != attr) return 1;
  if (what != CardParameterType::All && what != param) return 1;
  return float(Master->LeaderSkillArgument3) * 1e-7f + 1;
}
}  // namespace Live
