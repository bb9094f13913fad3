#include "game/live/notes/score/skill_manager.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "engine/log.h"

namespace Live::InGame {
namespace {
// A random number from 0 to 0.99, so that a nearly certain skill always starts. It depends on the arguments alone:
// neither other skills nor the frame rate change it.
float Chance(uint64_t seed, int draw) {
  uint64_t x = seed + uint64_t(draw) * 0x9e3779b97f4a7c15;
  x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9;
  x = (x ^ x >> 27) * 0x94d049bb133111eb;
  return float((x ^ x >> 31) >> 40) / float(1 << 24) * 0.99f;
}

// The skills that are at work.
auto Active(const auto& running) {
  return running | std::views::filter([](auto& one) { return one.isActive; }) |
         std::views::transform([](auto& one) -> const UnitSkill& { return one.skill; });
}

bool IsKnown(SkillCategory category) {
  return category >= SkillCategory::ScoreUp && category <= SkillCategory::HealByTiming;
}
}  // namespace

void SkillManager::Setup(const std::vector<UnitSkill>& skills, uint64_t seed) {
  Clear();
  for (const UnitSkill& skill : skills)
    if (skill.leaderCategory != LeaderSkillCategory::NONE) leaders_.push_back(skill);
  for (const UnitSkill& skill : skills) {
    if (skill.leaderCategory != LeaderSkillCategory::NONE) continue;
    if (!IsKnown(skill.category) || skill.interval <= 0) {
      LogWarning("the skill {0} of card {1} does nothing", skill.name, skill.cardId);
      continue;
    }
    Running& running =
        skills_.emplace_back(Running{.skill = skill, .seed = seed + skills_.size() * 0x632be59bd9b4e019});
    running.due = skill.interval;
    for (const UnitSkill& leader : leaders_)
      if (leader.leaderCategory == LeaderSkillCategory::SkillProbabilityUp &&
          (leader.targetAttribute == AttributeType::AllAttribute || leader.targetAttribute == skill.attribute))
        running.skill.probability *= 1 + leader.value;
  }
}

void SkillManager::Clear() {
  for (Running& running : skills_)
    if (running.isActive) Ended(running.skill);
  skills_.clear();
  leaders_.clear();
}

// ---- in the course of the song

void SkillManager::Update(double time) {
  for (;;) {
    const auto next = std::ranges::min_element(skills_, {}, &Running::due);
    if (next == skills_.end() || next->due > time) return;
    if (!next->isActive) Draw(*next);
    else if (next->skill.category == SkillCategory::Regenerate) Heal(*next);
    else End(*next);
  }
}

void SkillManager::Draw(Running& running) {
  const UnitSkill& skill = running.skill;
  running.draws = int(running.due / skill.interval);
  if (Chance(running.seed, running.draws) >= skill.probability) {
    running.due = double(running.draws + 1) * skill.interval;
    return;
  }
  running.isActive = true;
  running.since = running.due;
  running.heals = 0;
  running.toHeal = skill.value;
  const bool isLasting = skill.category != SkillCategory::Heal && skill.category != SkillCategory::Regenerate;
  if (isLasting) running.due += std::max(skill.period, 0.0f);
  Started(skill);
  if (skill.category == SkillCategory::Heal) Healed(std::trunc(skill.value));
}

// Each step gives the same share of the remaining points, and the last one the rest.
void SkillManager::Heal(Running& running) {
  const int steps = std::max(int(running.skill.period * NoteConst::frameRate), 1);
  const bool isLast = ++running.heals >= steps;
  const float life = isLast ? running.toHeal : running.toHeal / float(steps);
  running.toHeal -= life;
  running.due = running.since + double(running.heals) / NoteConst::frameRate;
  Healed(life);
  if (isLast) End(running);
}

// Intervals that have passed since the last update get their chance now.
void SkillManager::End(Running& running) {
  running.isActive = false;
  running.due = std::max(running.due, double(running.draws + 1) * running.skill.interval);
  Ended(running.skill);
}

// ---- the effects of skills

const UnitSkill* SkillManager::Strongest(SkillCategory category) const {
  const UnitSkill* strongest = nullptr;
  for (const Running& running : skills_)
    if (running.isActive && running.skill.category == category &&
        (!strongest || running.skill.value > strongest->value))
      strongest = &running.skill;
  return strongest;
}

bool SkillManager::Improves(SkillCategory category, TimingResultType result) const {
  return std::ranges::any_of(skills_, [&](const Running& running) {
    return running.isActive && running.skill.category == category && result >= running.skill.timingResult;
  });
}

TimingResultType SkillManager::JudgeSafe(TimingResultType result) const {
  return Improves(SkillCategory::TimingEasy, result) ? TimingResultType::Perfect : result;
}
TimingResultType SkillManager::ComboSafe(TimingResultType result) const {
  return PointRules::ComboSafe(result, Active(skills_));
}

PointRules::SkillEffects SkillManager::Effects() const { return PointRules::EffectsOf(Active(skills_)); }

float SkillManager::DamageRate() const {
  float rate = 1;
  for (const Running& running : skills_)
    if (running.isActive && running.skill.category == SkillCategory::DamageDown)
      rate *= Clamp01(1 - running.skill.value);
  for (const UnitSkill& leader : leaders_)
    if (leader.leaderCategory == LeaderSkillCategory::DamageDown) rate *= Clamp01(1 - leader.value);
  return rate;
}

float SkillManager::LifeCurePerfect(TimingResultType result) const {
  const UnitSkill* skill = Strongest(SkillCategory::HealByTiming);
  return skill && result >= skill->timingResult ? std::trunc(skill->value) : 0;
}

float SkillManager::ParameterOf(const UnitCard& card, CardParameterType type) const {
  return PointRules::ParameterOf(card, type, leaders_);
}

SkillIconType SkillManager::IconOf(const UnitSkill& skill) {
  switch (skill.category) {
    case SkillCategory::ScoreUp:
    case SkillCategory::ScoreUp_DamageUp:
    case SkillCategory::ScoreUp_SlipDamage:
    case SkillCategory::ScoreUp_TimingHard: return SkillIconType::SkillScoreUp;
    case SkillCategory::TimingEasy: return SkillIconType::SkillTimingUp;
    case SkillCategory::ComboEasy:
    case SkillCategory::ComboBonus: return SkillIconType::SkillComboUp;
    case SkillCategory::DamageDown: return SkillIconType::SkillDefenceUp;
    case SkillCategory::Heal:
    case SkillCategory::Regenerate:
    case SkillCategory::HealByTiming: return SkillIconType::SkillLifeUp;
    default: return SkillIconType::None;
  }
}
}  // namespace Live::InGame
