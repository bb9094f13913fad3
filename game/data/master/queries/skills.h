// Queries for skills and leader skills.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/skills.h"

namespace Live {
namespace MasterSkillUtility {
inline constexpr MasterRow<&MasterSkill::SkillId> FetchMasterSkill{"master skill is not found by skill id(id:{0})"};
}  // namespace MasterSkillUtility

// Chance, duration and strength of a skill have a row each.
namespace MasterSkillVariableUtility {
inline constexpr MasterRow<&MasterSkillVariable::ProbabilityId> FetchMasterSkillVariable{
    "master skill variable is not found by skill id(id:{0})"};
int GetLeveledVariable(const MasterSkillVariable& data, int lv);  // lv: 1 to 10
}  // namespace MasterSkillVariableUtility

// A leader skill. An empty one has no effect.
struct MasterLeaderSkillReadable {
  const MasterLeaderSkill* Master = nullptr;

  LeaderSkillCategory Category() const;
  AttributeType GetAttribute() const;  // the cards that it affects; AllMusic: none
  float GetParameterCoefficient(AttributeType attr, CardParameterType param) const;  // the factor of its increase
};

namespace MasterLeaderSkillUtility {
inline constexpr MasterRow<&MasterLeaderSkill::LeaderSkillId> FetchMasterLeaderSkill{
    "master skill is not found by leader skill id(Id:{0})"};
inline MasterLeaderSkillReadable FetchMasterLeaderSkillReadable(int leaderSkillId) {
  return {FetchMasterLeaderSkill(leaderSkillId)};
}
}  // namespace MasterLeaderSkillUtility
}  // namespace Live
