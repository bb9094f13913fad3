// The tables of the skills that cards have in a live.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// A skill. Its chance, duration and strength grow with its level.
struct MasterSkill {
  static constexpr std::string_view tableName = "master_skill";
  int SkillId = 0;
  std::string MbSkillNameId;
  std::string MbSkillTextId;
  int SkillCategory = 0;
  int ProbabilityId = 0, PeriodId = 0, ValueId = 0;                // ids of MasterSkillVariable; below 1: none
  int SkillArgument1 = 0, SkillArgument2 = 0, SkillArgument3 = 0;  // their meaning depends on the category

  std::string SkillName() const { return TextOf(MbSkillNameId); }
  std::string SkillText() const { return TextOf(MbSkillTextId); }
  FIELDS(MasterSkill, SkillId, MbSkillNameId, MbSkillTextId, SkillCategory, ProbabilityId, PeriodId, ValueId,
         SkillArgument1, SkillArgument2, SkillArgument3)
};

// A value for each level of a skill.
struct MasterSkillVariable {
  static constexpr std::string_view tableName = "master_skill_variable";
  int ProbabilityId = 0;
  int ProbabilityType = 0;
  int Level1Argument = 0, Level2Argument = 0, Level3Argument = 0, Level4Argument = 0, Level5Argument = 0;
  int Level6Argument = 0, Level7Argument = 0, Level8Argument = 0, Level9Argument = 0, Level10Argument = 0;
  FIELDS(MasterSkillVariable, ProbabilityId, ProbabilityType, Level1Argument, Level2Argument, Level3Argument,
         Level4Argument, Level5Argument, Level6Argument, Level7Argument, Level8Argument, Level9Argument,
         Level10Argument)
};

// Chances for each level of a skill.
struct MasterSkillProbability {
  static constexpr std::string_view tableName = "master_skill_probability";
  int ProbabilityId = 0;
  int Level1Argument = 0, Level2Argument = 0, Level3Argument = 0, Level4Argument = 0, Level5Argument = 0;
  int Level6Argument = 0, Level7Argument = 0, Level8Argument = 0, Level9Argument = 0, Level10Argument = 0;
  FIELDS(MasterSkillProbability, ProbabilityId, Level1Argument, Level2Argument, Level3Argument, Level4Argument,
         Level5Argument, Level6Argument, Level7Argument, Level8Argument, Level9Argument, Level10Argument)
};

// The factor by which the level of a skill changes the chance of a level-up, for each rarity.
struct MasterSkillLevelUp {
  static constexpr std::string_view tableName = "master_skill_level_up";
  int SkillLevel = 0;
  int ArgumentN = 0, ArgumentNPlus = 0, ArgumentR = 0, ArgumentRPlus = 0;
  int ArgumentSr = 0, ArgumentSrPlus = 0, ArgumentUr = 0, ArgumentUrPlus = 0;
  FIELDS(MasterSkillLevelUp, SkillLevel, ArgumentN, ArgumentNPlus, ArgumentR, ArgumentRPlus, ArgumentSr, ArgumentSrPlus,
         ArgumentUr, ArgumentUrPlus)
};

// A leader skill, which affects the whole unit.
struct MasterLeaderSkill {
  static constexpr std::string_view tableName = "master_leader_skill";
  int LeaderSkillId = 0;
  std::string MbLeaderSkillNameId;
  std::string MbLeaderSkillTextId;
  int LeaderSkillCategory = 0;   // Live::LeaderSkillCategory
  int LeaderSkillArgument1 = 0;  // the AttributeType of the cards that it affects; 4: all
  int LeaderSkillArgument2 = 0;  // the CardParameterType that it raises; 7: all
  int LeaderSkillArgument3 = 0;  // the increase, in units of 1e-7

  std::string LeaderSkillName() const { return TextOf(MbLeaderSkillNameId); }
  std::string LeaderSkillText() const { return TextOf(MbLeaderSkillTextId); }
  FIELDS(MasterLeaderSkill, LeaderSkillId, MbLeaderSkillNameId, MbLeaderSkillTextId, LeaderSkillCategory,
         LeaderSkillArgument1, LeaderSkillArgument2, LeaderSkillArgument3)
};
}  // namespace Live
