// The points of a note, for one unit, by the rules in point_rules.h.
#pragma once

#include "game/live/notes/score/fever_manager.h"
#include "game/live/notes/score/point_rules.h"
#include "game/live/notes/score/skill_manager.h"

namespace Live::InGame {
class GameScoreCalculator {
 public:
  // Adds up the cards of the unit with its leader skills.
  void Setup(const UnitStrength& unit, const SkillManager& skills, int maxComboCount);
  float Life() const { return life_; }
  // What a note earns, part by part. `data` holds the numbers before this note.
  using Points = PointRules::Points;
  Points GetNoteJudgeScore(TimingResultType result, const InGameData& data, const SkillManager& skills,
                           const FeverManager& fever) const;

 private:
  float base_ = 0, life_ = 0;
  int maxCombo_ = 1;
};
}  // namespace Live::InGame
