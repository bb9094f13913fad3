// The cards and skills of the unit and its guest, as the rules of a live need them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/data/config/game_enums.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
struct UnitCard {
  std::array<float, 7> parameters{};  // indexed by CardParameterType
  AttributeType attribute = AttributeType::NONE;
};

// A card skill, which starts at random and lasts for some seconds, or a leader skill, which is always active.
struct UnitSkill {
  SkillCategory category = SkillCategory::NONE;
  LeaderSkillCategory leaderCategory = LeaderSkillCategory::NONE;  // NONE for a card skill
  int cardId = 0;
  AttributeType attribute = AttributeType::NONE;  // that of the card
  std::string name, voiceName;
  float value = 0;  // a rate, or an amount of life

  int interval = 0;                                        // seconds between two random draws
  float probability = 0;                                   // of a start at each draw, from 0 to 1
  float period = 0;                                        // duration in seconds
  TimingResultType timingResult = TimingResultType::None;  // the lowest result that the skill improves or rewards

  AttributeType targetAttribute = AttributeType::AllAttribute;  // the cards that a leader skill helps
  CardParameterType targetParameter = CardParameterType::All;
};

struct UnitStrength {
  std::vector<UnitCard> cards;  // main members, guest, sub members
  std::vector<UnitSkill> skills;
  int musicLevel = 0;                         // the level on the song's label, 0 to 24; higher levels give more points
  float tensionBonus = 0;                     // a full fever gauge adds this to the factor of the points
  std::array<float, 6> damage{};              // life that a result costs, indexed by TimingResultType
  std::array<int, 4> rankScores{1, 1, 1, 1};  // the scores for S, A, B and C
};
}  // namespace Live::InGame
