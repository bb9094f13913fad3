#include "game/live/notes/score/game_score_calculator.h"

#include <algorithm>
#include <cmath>

namespace Live::InGame {
namespace {
constexpr float difficultyScoreRate[] = {0,    0,      0,    0,     0.01f, 0.02f, 0.03f, 0.05f, 0.075f,
                                         0.1f, 0.125f, 0.2f, 0.25f, 0.3f,  0.35f, 0.5f,  0.6f,  0.7f,
                                         0.8f, 0.9f,   1,    1.1f,  1.2f,  1.3f,  1.4f};
constexpr float judgeScoreRate[timingResults] = {0, 0, 0.2f, 0.5f, 0.8f, 1};
constexpr struct {
  float combo, rate;
} comboScoreRate[] = {{0.95f, 0.8f}, {0.8f, 0.5f},  {0.65f, 0.4f}, {0.5f, 0.3f},
                      {0.35f, 0.2f}, {0.2f, 0.15f}, {0.1f, 0.1f},  {0, 0}};
}  // namespace

void GameScoreCalculator::Setup(const UnitStrength& unit, const SkillManager& skills, int maxComboCount) {
  using enum CardParameterType;
  performance_ = life_ = 0;
  for (const UnitCard& card : unit.cards) {
    float sum = 0;
    for (const CardParameterType type : {Vocal, Dance, Visual, Physical, Mental}) sum += skills.ParameterOf(card, type);
    performance_ += std::floor(sum);
    life_ += skills.ParameterOf(card, Life);
  }
  levelRate_ = difficultyScoreRate[size_t(Clamp(unit.musicLevel, 0, int(std::size(difficultyScoreRate)) - 1))];
  maxCombo_ = std::max(maxComboCount, 1);
}

GameScoreCalculator::Points GameScoreCalculator::GetNoteJudgeScore(TimingResultType result, const InGameData& data,
                                                                   const SkillManager& skills,
                                                                   const FeverManager& fever) const {
  const float worth = judgeScoreRate[size_t(result)];
  if (worth == 0) return {};
  const float combo = float(data.ComboCount) / float(maxCombo_);
  const float comboRate = std::ranges::find_if(comboScoreRate, [&](auto& row) { return combo >= row.combo; })->rate;
  const float share = performance_ / float(maxCombo_), base = share + share * levelRate_;
  return {.timing = base * worth,
          .combo = base * (comboRate + skills.ComboBonus()),
          .tension = fever.IsFeverGaugeMax() ? base * data.TensionBonusRate : 0,
          .fever = fever.IsFeverTime() ? fever.FeverBonus() : 0,
          .skills = base * skills.ScoreUp()};
}
}  // namespace Live::InGame
