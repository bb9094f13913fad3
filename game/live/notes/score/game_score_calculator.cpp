#include "game/live/notes/score/game_score_calculator.h"

#include <algorithm>

namespace Live::InGame {
void GameScoreCalculator::Setup(const UnitStrength& unit, const SkillManager& skills, int maxComboCount) {
  life_ = 0;
  for (const UnitCard& card : unit.cards) life_ += skills.ParameterOf(card, CardParameterType::Life);
  maxCombo_ = std::max(maxComboCount, 1);
  base_ = PointRules::BaseOf(PointRules::PerformanceOf(unit.cards, skills.Leaders()), maxCombo_, unit.musicLevel);
}

GameScoreCalculator::Points GameScoreCalculator::GetNoteJudgeScore(TimingResultType result, const InGameData& data,
                                                                   const SkillManager& skills,
                                                                   const FeverManager& fever) const {
  return PointRules::PointsOf(result, base_,
                              {.combo = float(data.ComboCount) / float(maxCombo_),
                               .tension = fever.IsFeverGaugeMax() ? data.TensionBonusRate : 0,
                               .fever = fever.IsFeverTime() ? fever.FeverBonus() : 0,
                               .skills = skills.Effects()});
}
}  // namespace Live::InGame
