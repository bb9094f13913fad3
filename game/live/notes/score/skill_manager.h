// The skills of a unit. Card skills start at random and last for some seconds. Leader skills are always active.
#pragma once

#include <vector>

#include "engine/event.h"
#include "game/live/notes/note_const.h"
#include "game/live/notes/score/point_rules.h"

namespace Live::InGame {
enum class SkillIconType {
  None = -1,
  SkillComboUp,
  SkillComboDown,
  SkillDamageReduce,
  SkillDefenceUp,
  SkillDefenceDown,
  SkillLifeUp,
  SkillScoreUp,
  SkillTimingUp,
  SkillTimingDown,
};

class SkillManager : public Thing {
 public:
  void Setup(const std::vector<UnitSkill>& skills, uint64_t seed);  // the same seed starts the same skills
  void Update(double time);
  void Clear();

  Event<const UnitSkill&> Started, Ended;  // the HUD shows the skill's icon in between
  Event<float> Healed;                     // a skill gives this much life
  static SkillIconType IconOf(const UnitSkill& skill);

  // These apply the active skills to a value.
  TimingResultType JudgeSafe(TimingResultType result) const;  // the result that counts, except for the points
  TimingResultType ComboSafe(TimingResultType result) const;  // the result that decides about the combo
  PointRules::SkillEffects Effects() const;                   // on the points
  float DamageRate() const;                                   // factor for damage
  float LifeCurePerfect(TimingResultType result) const;       // life for a note with this result
  float ParameterOf(const UnitCard& card, CardParameterType type) const;  // with the leader skills
  const std::vector<UnitSkill>& Leaders() const { return leaders_; }

 private:
  struct Running {
    UnitSkill skill;
    uint64_t seed = 0;
    double due = 0;  // time of its next random draw, its next healing or its end
    int draws = 0;   // intervals whose random draw is done
    bool isActive = false;
    double since = 0;
    int heals = 0;  // healing steps so far
    float toHeal = 0;
  };
  void Draw(Running& running);
  void Heal(Running& running);
  void End(Running& running);
  const UnitSkill* Strongest(SkillCategory category) const;  // of the active skills of a category
  bool Improves(SkillCategory category, TimingResultType result) const;

  std::vector<Running> skills_;
  std::vector<UnitSkill> leaders_;
};
}  // namespace Live::InGame
