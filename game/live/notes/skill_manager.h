// The skills of a unit: those of its cards begin by chance and last for a while, those of its leaders always hold.
#pragma once

#include <vector>

#include "engine/event.h"
#include "game/live/notes/note_const.h"
#include "game/live/notes/unit_cards.h"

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
  void Setup(const std::vector<UnitSkill>& skills, uint64_t seed);  // the same seed, the same chances
  void Update(double time);
  void Clear();

  Event<const UnitSkill&> Started, Ended;  // the icon of a skill is shown meanwhile
  Event<float> Healed;                     // life that a skill gives
  static SkillIconType IconOf(const UnitSkill& skill);

  // What the present skills make of a value.
  TimingResultType JudgeSafe(TimingResultType result) const;              // for all but the points
  TimingResultType ComboSafe(TimingResultType result) const;              // for the combo
  float ComboBonus() const;                                               // added to the rate of the combo
  float ScoreUp() const;                                                  // the share that is added to the points
  float DamageRate() const;                                               // by which damage is multiplied
  float LifeCurePerfect(TimingResultType result) const;                   // life for a note that was hit so well
  float ParameterOf(const UnitCard& card, CardParameterType type) const;  // as its leaders raise it

 private:
  struct Running {
    UnitSkill skill;
    uint64_t seed = 0;
    double due = 0;  // when it draws, heals or ends
    int draws = 0;   // the last interval for which it has drawn
    bool isActive = false;
    double since = 0;
    int heals = 0;  // the steps in which it heals
    float toHeal = 0;
  };
  void Draw(Running& running);
  void Heal(Running& running);
  void End(Running& running);
  const UnitSkill* Strongest(SkillCategory category) const;  // of those that are active
  bool Improves(SkillCategory category, TimingResultType result) const;

  std::vector<Running> skills_;
  std::vector<UnitSkill> leaders_;
};
}  // namespace Live::InGame
